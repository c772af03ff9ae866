import { WalletClosedException } from '../../error/exceptions';
import type { EvmAccess } from './evm_access';

/** Whether whoever asked for a transaction is still there, such as a web page. Null and undefined: nobody says no. */
export type IsCurrent = () => boolean | null | undefined;

/** Comes before every signature and every sending, because the wallet can be closed during each wait. */
export function requireSigningSession({ isClosed }: EvmAccess, isCurrent?: IsCurrent): void {
  if (isClosed || isCurrent?.() === false) {
    throw new WalletClosedException('The Ethereum signing session is no longer active');
  }
}
