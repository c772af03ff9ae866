import type { WalletSessionManager } from '#/core/session/wallet_session_manager';

/** Whether opening a wallet of a list asks for the PIN first: nothing is open, or no PIN was entered. */
export function walletListLocked({ wallet, pendingSwitch, unlockedWith }: WalletSessionManager): boolean {
  return (wallet === null && pendingSwitch.value === null) || unlockedWith === 'nothing';
}
