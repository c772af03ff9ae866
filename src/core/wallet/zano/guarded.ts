import { AppException, WalletException } from '../../error/exceptions';

/** Runs work on the engine. An error that is not the app's own becomes a `WalletException`. */
export async function guarded<T>(label: string, body: () => Promise<T>): Promise<T> {
  try {
    return await body();
  } catch (error) {
    throw error instanceof AppException ? error : new WalletException(`Wallet ${label} failed: ${error}`);
  }
}
