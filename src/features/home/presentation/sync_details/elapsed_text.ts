/**
 * Writes a duration as a clock would, with hours only if there are any. The limit is 99 hours, 59
 * minutes and 59 seconds.
 */
const longestSeconds = 359_999;

/** "4:07", "1:04:07"; never more than "99:59:59". */
export function elapsedText(ms: number): string {
  // 3,847,000 ms are 3,847 s: 1 hour, 4 minutes, 7 seconds, so "1:04:07". Negative times become
  // "0:00".
  const seconds = Math.min(Math.max(Math.trunc(ms / 1000), 0), longestSeconds);
  const parts = [Math.trunc(seconds / 60) % 60, seconds % 60];
  const hours = Math.trunc(seconds / 3600);
  const [first, ...rest] = hours > 0 ? [hours, ...parts] : parts;
  return [first, ...rest.map((part) => `${part}`.padStart(2, '0'))].join(':');
}
