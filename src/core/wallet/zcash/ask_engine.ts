import { AppException, NetworkException, WalletException } from '../../error/exceptions';
import { answerWithin } from '../engine/answer_within';

/** Waits for a call. What the engine itself complains of becomes the app's own error. */
export async function askEngine<T>(call: Promise<T>, toError: (complaint: string) => Error): Promise<T> {
  try {
    return await call;
  } catch (error) {
    throw error instanceof AppException ? error : toError(complaintOf(error));
  }
}

/** For calls that need only the wallet's own files. */
export const askDatabase = <T>(label: string, call: Promise<T>): Promise<T> =>
  askEngine(call, (complaint) => new WalletException(`Zcash ${label}: ${complaint}`));

/** For calls that go to the server, which has its time. */
export const askServer = <T>(label: string, call: Promise<T>, limitMs = 30_000): Promise<T> =>
  askEngine(answerWithin(call, limitMs), (complaint) => new NetworkException(`Zcash ${label}: ${complaint}`));

export const complaintOf = (error: unknown): string =>
  error instanceof Error ? error.message : String(error);
