/** JSON with every `bigint` as a plain integer, as servers of other languages write it. */
export function writeJson(value: unknown): string {
  const marked = JSON.stringify(value, (_key, item) => (typeof item === 'bigint' ? `\0${item}` : item));
  return marked.replace(/"\\u0000(-?\d+)"/g, '$1');
}
