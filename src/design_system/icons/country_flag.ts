const shippedFlags: readonly string[] = ['ca', 'de', 'fr', 'kr', 'mx', 'nl', 'se', 'sg', 'th', 'us', 'za'];

/** The picture of a country's flag, by its two letters; null where the app ships none. */
export function countryFlag(countryCode: string): string | null {
  const code = countryCode.toLowerCase();
  return shippedFlags.includes(code) ? `/flags/${code}.svg` : null;
}
