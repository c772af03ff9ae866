/** Whether it is a time in milliseconds since 1970. A single one that isn't ends each page that shows it. */
export function isTime(value: unknown): value is number {
  return typeof value === 'number' && !Number.isNaN(new Date(value).getTime());
}
