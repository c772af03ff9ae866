/** Why the host can't start, in a sentence for the person who started it. */
export class StartError extends Error {
  override readonly name = 'StartError';
}
