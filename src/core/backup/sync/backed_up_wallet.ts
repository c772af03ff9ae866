import { Value } from '#/toolkit/value';
import type { CoinType } from '../../coins/coin_type';
import type { UnknownSeedCause } from '../format/seeds/unknown_seed_record';

interface BackedUpWalletFields {
  readonly fingerprint: string;
  /** As the backup spells it. */
  readonly coinName: string;
  /** Null: this version doesn't know it. */
  readonly coin: CoinType | null;
  readonly displayName: string | null;
  /** 0 when unknown. */
  readonly createdAtMs: number;
  /** It was deleted from the app, and the backup still has it. */
  readonly archived: boolean;
  readonly onThisDevice: boolean;
  /** Why this version can't read it. Null, like the two below: it can. */
  readonly unreadableDetail: string | null;
  readonly unknownCause: UnknownSeedCause | null;
  readonly network: string | null;
}

/** One wallet that the backup holds. */
export class BackedUpWallet extends Value<BackedUpWalletFields> {}
