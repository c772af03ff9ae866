import type { WalletSessionManager } from './wallet_session_manager';

/** Whose stored rows are meant: those of the open wallet, else those under an id that no wallet has. */
export function sessionWalletId({ walletId }: Pick<WalletSessionManager, 'walletId'>): string {
  return walletId ?? 'primary';
}
