import type { Result } from '#/core/error/result';

/** What a restore asks of the app around it, and where it leads to. */
export interface RestoreExits {
  /** A restore closes the open wallet. Asks where that breaks off its recovery. */
  readonly mayCloseWallet: () => Promise<boolean>;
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
