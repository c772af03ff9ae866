import { WalletException } from '../../error/exceptions';
import { errorType } from '../../utils/error_type';

/** Runs a derivation. Its error is named by its type only: the text may quote the phrase. */
export async function deriveAccount<T>(label: string, derive: () => Promise<T>): Promise<T> {
  try {
    return await derive();
  } catch (error) {
    throw new WalletException(`Could not derive the ${label} account (${errorType(error)})`);
  }
}
