/*
 * Goes through the simulated state of the watched accounts and throws a refusal at the first one
 * that the wallet would lose. The wallet's own address has to stay a plain wallet, while the
 * others are judged by their parsed owner and close authority, or by who gets the SOL if they are
 * gone.
 */
import { jsonMember } from '#/core/utils/json_member';
import { SolanaAccountState } from '#/core/wallet/solana/solana_account_state';
import type { SolanaEffect } from '../effects/solana_effect';
import { SolanaDappRefusal } from '../solana_dapp_refusal';

interface WatchedScope {
  readonly effects: readonly SolanaEffect[];
  /** What an account of the transaction had before; null for others. */
  readonly balanceBefore: (address: string) => bigint | null;
  readonly wallet: string;
}

/** Whether the wallet's own accounts stay its own, whatever the instructions seem to do. */
export function checkWatched(
  accounts: ReadonlyMap<string, unknown>,
  { balanceBefore, effects, wallet }: WatchedScope,
): void {
  const closesToWallet = (address: string) =>
    effects.some(
      (effect) => effect.kind === 'close' && effect.account === address && effect.destination === wallet,
    );
  for (const [address, value] of accounts) {
    if (address === wallet) {
      checkWallet(value);
    } else if ((value ?? null) === null) {
      // An account that had nothing before, or that isn't of the transaction, may be missing
      // afterwards without a refusal.
      if ((balanceBefore(address) ?? 0n) > 0n && !closesToWallet(address)) {
        throw new SolanaDappRefusal('closesToOther', address);
      }
    } else if (['owner', 'closeAuthority'].some((name) => isOther(infoIn(value, name), wallet))) {
      throw new SolanaDappRefusal('handsOverAuthority', address);
    }
  }
}

function checkWallet(value: unknown): void {
  let state: SolanaAccountState | null;
  try {
    state = SolanaAccountState.fromValue(value);
  } catch (error) {
    // A state that can't be read is refused like one that was taken over.
    throw new SolanaDappRefusal('takesAccount', `${error}`);
  }
  if (state && !state.isPlainWallet) {
    throw new SolanaDappRefusal('takesAccount');
  }
}

function infoIn(account: unknown, name: string): unknown {
  return jsonMember(account, 'data', 'parsed', 'info', name);
}

function isOther(holder: unknown, wallet: string): boolean {
  // A field that is absent or null names nobody, so it doesn't count as another holder.
  return typeof holder === 'string' && holder !== wallet;
}
