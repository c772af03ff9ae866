import { Value } from '#/toolkit/value';
import type { WalletRecreation } from '../restore/wallet_recreation';
import type { BackedUpWallet } from './backed_up_wallet';
import type { SyncOutcome } from './sync_outcome';

/** How the first sync went, or why there was none. The backup is on in both cases. */
export class EnableOutcome extends Value<{ readonly outcome: SyncOutcome }> {}

interface VerifyFields {
  /** Whether the newest backup could be opened and is sound. */
  readonly ok: boolean;
  readonly detail: string;
  /** Null, and no wallets, unless it is `ok`. */
  readonly generationId: string | null;
  readonly lamport: number | null;
  readonly createdAtMs: number | null;
  readonly wallets: readonly BackedUpWallet[];
}

export class VerifyOutcome extends Value<VerifyFields> {
  static failed(detail: string): VerifyOutcome {
    return new VerifyOutcome({
      ok: false,
      detail,
      generationId: null,
      lamport: null,
      createdAtMs: null,
      wallets: [],
    });
  }
}

/** The wallet is in no backup any more. */
export class RemovalOutcome extends Value {}

/** How the sync went that takes the wallet back. */
export class ReadmitOutcome extends Value<{ readonly outcome: SyncOutcome }> {}

export class RestoreToDeviceOutcome extends Value<{
  readonly recreation: WalletRecreation;
  /** Of the sync that followed. Null: there is no new wallet to tell of. */
  readonly outcome: SyncOutcome | null;
}> {}

export class RestoreAdoption extends Value<{
  /** How many contacts, notes, settings and so on came back. */
  readonly recordsApplied: number;
}> {}
