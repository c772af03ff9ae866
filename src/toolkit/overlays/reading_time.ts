/** In milliseconds. */
const forALetter = 60;
const shortest = 4_000;

/** How long a message that says more than a few words stays, in milliseconds. */
export function readingTime(message: string): number {
  return Math.max(message.length * forALetter, shortest);
}
