import type { WalletRecord } from '#/core/registry/wallet_record';
import { Value } from '#/toolkit/value';

export class WalletsState extends Value<{
  readonly status: 'initial' | 'loading' | 'loaded';
  /** Those of one coin, in the order of the registry. */
  readonly wallets: readonly WalletRecord[];
  readonly activeId: string | null;
  /** The wallet that the screen waits for. */
  readonly switchingId: string | null;
  readonly navigateHome: boolean;
  readonly navigateUnlock: boolean;
  /** Another wallet is still being opened. */
  readonly switchBusy: boolean;
  readonly error: string | null;
}> {
  /** Listen to the stream for these: each is set in a single state, and the next one follows at once. */
  static override readonly oneShotFields = {
    navigateHome: false,
    navigateUnlock: false,
    switchBusy: false,
    error: null,
  };

  static readonly initial = new WalletsState({
    ...WalletsState.oneShotFields,
    status: 'initial',
    wallets: [],
    activeId: null,
    switchingId: null,
  });
}
