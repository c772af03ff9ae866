const damagedKeys = /failed to deserialize|failed to read|file not found/;
const soundCache = /\.keys|invalid password|file not found|opened by another wallet program/;
const damagedCache =
  /bad_alloc|basic_string|input stream error|input_stream|invalid signature|unsupported version|unsupported class version/;

/** Whether the engine could not open a wallet because of its keys file, which nothing can rebuild. */
export function isMoneroKeysFileDamage(error: string): boolean {
  const text = error.toLowerCase();
  const isOther = /does not correspond|opened by another wallet program/.test(text);
  return text.includes('.keys') && !isOther && damagedKeys.test(text);
}

/** Whether it was because of the cache, which a scan rebuilds. */
export function isMoneroCacheDamage(error: string): boolean {
  const text = error.toLowerCase();
  return text.includes('does not correspond') || (!soundCache.test(text) && damagedCache.test(text));
}
