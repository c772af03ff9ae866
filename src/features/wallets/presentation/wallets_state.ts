import type { WalletRecord } from '#/core/registry/wallet_record';
import { Value } from '#/toolkit/value';

/** What happens once: each is set in a single state, and the next one follows at once. Listen to the stream. */
export interface WalletsSignals {
  readonly navigateHome: boolean;
  readonly navigateUnlock: boolean;
  /** Another wallet is still being opened. */
  readonly switchBusy: boolean;
  readonly error: string | null;
}

export const noSignals: WalletsSignals = {
  navigateHome: false,
  navigateUnlock: false,
  switchBusy: false,
  error: null,
};

export class WalletsState extends Value<
  WalletsSignals & {
    readonly status: 'initial' | 'loading' | 'loaded';
    /** Those of one coin, in the order of the registry. */
    readonly wallets: readonly WalletRecord[];
    readonly activeId: string | null;
    /** The wallet that the screen waits for. */
    readonly switchingId: string | null;
  }
> {
  static readonly initial = new WalletsState({
    ...noSignals,
    status: 'initial',
    wallets: [],
    activeId: null,
    switchingId: null,
  });
}
