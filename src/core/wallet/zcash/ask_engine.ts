import {
  AppException,
  EngineUnresponsiveException,
  NetworkException,
  WalletException,
} from '../../error/exceptions';
import { answerWithin, EngineTimeoutException } from '../engine/answer_within';

const limitMs = 30_000;

/** Waits for a call. What the engine itself complains of becomes the app's own error. */
export async function askEngine<T>(
  call: Promise<T>,
  toError: (complaint: string, error: unknown) => Error,
): Promise<T> {
  try {
    return await call;
  } catch (error) {
    throw error instanceof AppException ? error : toError(complaintOf(error), error);
  }
}

/** For calls that need only the wallet's own files. Without an answer it is an `EngineUnresponsiveException`. */
export const askDatabase = <T>(label: string, call: Promise<T>, longestMs = limitMs): Promise<T> =>
  askEngine(answerWithin(call, longestMs), (complaint, error) => {
    const Trouble = error instanceof EngineTimeoutException ? EngineUnresponsiveException : WalletException;
    return new Trouble(`Zcash ${label}: ${complaint}`);
  });

/** For calls that go to the server, which has its time. */
export const askServer = <T>(label: string, call: Promise<T>, longestMs = limitMs): Promise<T> =>
  askEngine(
    answerWithin(call, longestMs),
    (complaint) => new NetworkException(`Zcash ${label}: ${complaint}`),
  );

export const complaintOf = (error: unknown): string =>
  error instanceof Error ? error.message : String(error);
