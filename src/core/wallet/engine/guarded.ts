import { AppException, WalletException } from '../../error/exceptions';

/** Runs work on an engine. An error that isn't the app's own becomes a `WalletException`: "Monero store failed: …". */
export async function guarded<T>(operation: string, work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (error) {
    throw error instanceof AppException ? error : new WalletException(`${operation} failed: ${error}`);
  }
}
