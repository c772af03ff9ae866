import type { Asset } from '#/core/assets/asset';

export interface SolanaAssetChange {
  /** Above zero, in the smallest units. */
  readonly amount: bigint;
  readonly decimals: number;
  /** Null for SOL. */
  readonly mint: string | null;
  /** The token, when the wallet knows it. */
  readonly asset: Asset | null;
}

export interface SolanaPayee extends SolanaAssetChange {
  readonly address: string;
}

/** Someone may spend the wallet's tokens from now on. */
export interface SolanaApproval {
  readonly delegate: string;
  readonly amount: bigint;
  readonly unlimited: boolean;
  /** What is in the account from which it may be taken. */
  readonly held?: bigint | null;
  readonly mint: string | null;
  readonly decimals: number | null;
  readonly asset: Asset | null;
}

/** Something of the wallet's that nobody can use or change any more. */
export interface SolanaEnding {
  readonly kind: 'closed' | 'givenUp';
  readonly address: string;
}

/** What people decide on. SOL comes first in both lists. */
export interface SolanaTransactionReview {
  readonly sends: readonly SolanaAssetChange[];
  /** Those of them that programs take, and not the page's own payments, such as its fee for a trade. */
  readonly taken: readonly SolanaAssetChange[];
  /** Whom the page's own instructions pay. Left out where unknown programs take something: then these are its fees. */
  readonly payees: readonly SolanaPayee[];
  readonly receives: readonly SolanaAssetChange[];
  /** In lamports, out of the wallet's own stakes. It was the wallet's before, though its balance grows. */
  readonly unstaked: bigint;
  /** Null when someone else pays it. */
  readonly fee: bigint | null;
  /** What stays in the wallet's new token accounts. */
  readonly accountSetup: bigint;
  /** How many accounts of others the wallet pays for if they are gone by the time that it counts. */
  readonly roomForOthers: number;
  readonly approvals: readonly SolanaApproval[];
  /** The wallet's own programs that get other code. */
  readonly upgrades: readonly string[];
  readonly endings: readonly SolanaEnding[];
  readonly memos: readonly string[];
  /** It can do something else than in the trial, and what the wallet keeps there is in none of the lists. */
  readonly usesUnknownProgram: boolean;
  /** Whoever pays can get less for it than in the trial, or nothing, though the wallet can read all of it. */
  readonly mayBringLess: boolean;
  /** A stake that is there already ends, or goes to another validator. */
  readonly movesStake: boolean;
  /** It can only work after those before it, so nobody has seen what it does. */
  readonly isUntried: boolean;
}
