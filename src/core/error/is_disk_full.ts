/** Whether the device has no room left. Stores give a code, engines only a text. */
export function isDiskFull(error: unknown): boolean {
  const code = error instanceof Error && 'code' in error ? error.code : null;
  return code === 'ENOSPC' || /ENOSPC|disk is full/.test(`${error}`);
}
