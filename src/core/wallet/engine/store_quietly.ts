import { answerWithin } from './answer_within';

const limitMs = 3_000;

/** Waits for a wallet to be saved where a failure does no harm. Gives whether it was saved in time. */
export async function storeQuietly(
  saving: Promise<void>,
  logFailure: (error: unknown) => void,
): Promise<boolean> {
  try {
    await answerWithin(saving, limitMs);
    return true;
  } catch (error) {
    logFailure(error);
    return false;
  }
}
