/** Whether `version`, "v2.2.3.608-beta" say, is `minimum` or a later one. */
export function isDaemonVersionAtLeast(version: string, minimum: readonly number[]): boolean {
  const digits = /^v?(\d+(?:\.\d+)*)/.exec(version.trim())?.[1];
  if (!digits) {
    return false;
  }
  const parts = digits.split('.').map(Number);
  const [difference = 0] = minimum.map((least, index) => (parts[index] ?? 0) - least).filter(Boolean);
  return difference >= 0;
}
