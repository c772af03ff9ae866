import type { Result } from '#/core/error/result';

/** Where a restore leads to. */
export interface RestoreExits {
  /** Makes a restored wallet the open one. */
  readonly openWallet: (walletId: string) => Promise<Result<void>>;
  /** Whether the app has to be unlocked with the PIN before a wallet opens. */
  readonly needsUnlock: () => boolean;
  /** Makes a wallet the next one and asks for the PIN. */
  readonly unlockWallet: (walletId: string) => void;
  readonly finish: () => void;
  /** Left out for a file, which brings no decoys. */
  readonly setUpDuress?: () => void;
  /** Leaves without opening a wallet. */
  readonly leave: () => void;
}
