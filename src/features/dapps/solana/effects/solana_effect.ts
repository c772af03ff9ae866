interface SolanaTransferEffect {
  readonly kind: 'transfer';
  /** Signs for it. The SOL is there, or in an account that is derived from this one. */
  readonly authority: string;
  readonly destination: string;
  readonly lamports: bigint;
}

interface SolanaCreateAccountEffect {
  readonly kind: 'createAccount';
  /** Pays for it. */
  readonly source: string;
  readonly newAccount: string;
  readonly lamports: bigint;
  /** The program that gets it. */
  readonly owner: string | null;
}

interface SolanaAssignEffect {
  readonly kind: 'assign';
  readonly account: string;
  readonly owner: string | null;
}

interface SolanaAllocateEffect {
  readonly kind: 'allocate';
  readonly account: string;
  readonly space: bigint | null;
}

/** Belongs to transactions that never expire. */
interface SolanaNonceEffect {
  readonly kind: 'nonce';
}

/**
 * Someone pays for room for a token account, but only when it isn't there yet. A trial can find it there, and its owner
 * closes it afterwards.
 */
interface SolanaMakeRoomEffect {
  readonly kind: 'makeRoom';
  readonly account: string;
  readonly owner: string;
  readonly payer: string;
}

/** Tokens move. New ones come out of their mint, and those that are destroyed go there. */
interface SolanaTokenTransferEffect {
  readonly kind: 'tokenTransfer';
  readonly source: string;
  readonly destination: string;
  readonly authority: string;
  readonly amount: bigint;
  /** When the instruction names it, so that no other tokens can move. */
  readonly mint?: string;
}

export interface SolanaApproveEffect {
  readonly kind: 'approve';
  /** The token account that the delegate may spend from. */
  readonly source: string;
  readonly delegate: string;
  readonly owner: string;
  readonly amount: bigint;
  readonly mint: string | null;
  readonly decimals: number | null;
}

/** Nobody has any of this token yet. */
interface SolanaNewTokenEffect {
  readonly kind: 'newToken';
  readonly mint: string;
}

interface SolanaSetAuthorityEffect {
  readonly kind: 'setAuthority';
  /** Whose authority it is. */
  readonly account: string;
  readonly authority: string;
  /** Null when nobody has it from now on. */
  readonly newAuthority: string | null;
}

interface SolanaCloseEffect {
  readonly kind: 'close';
  readonly account: string;
  /** Gets the SOL in it. */
  readonly destination: string;
  readonly authority: string;
  /** Whose code it has: that program ends with it. */
  readonly program?: string;
}

/** A program gets other code. */
interface SolanaUpgradeEffect {
  readonly kind: 'upgrade';
  readonly program: string;
  /** Has the new code until then, and a deposit for it. */
  readonly upload: string;
  /** Gets that deposit. */
  readonly destination: string;
  readonly authority: string;
}

/** All SOL that a token account holds beyond its deposit goes. */
interface SolanaTakeExcessEffect {
  readonly kind: 'takeExcess';
  readonly account: string;
  readonly destination: string;
  readonly authority: string;
}

/** All that a token has earned by its transfers goes, also what comes in until then. */
interface SolanaTakeFeesEffect {
  readonly kind: 'takeFees';
  readonly mint: string;
  readonly destination: string;
  readonly authority: string;
}

interface SolanaStakeAuthorizeEffect {
  readonly kind: 'stakeAuthorize';
  /** Null when it may be anyone who signs. */
  readonly authority: string | null;
  readonly newAuthority: string;
}

interface SolanaStakeLockupEffect {
  readonly kind: 'stakeLockup';
  /** Null when it may be anyone who signs. */
  readonly custodian: string | null;
}

interface SolanaStakeWithdrawEffect {
  readonly kind: 'stakeWithdraw';
  readonly lamports: bigint;
  /** Any of them may have allowed it. */
  readonly signers: readonly string[];
  readonly destination: string;
}

/** An account becomes a stake. */
interface SolanaOpenStakeEffect {
  readonly kind: 'openStake';
  readonly account: string;
  readonly withdrawer: string;
  /** Can keep that one from it, and for how long they like. Null when it isn't locked. */
  readonly custodian: string | null;
}

/** Nobody knows what it does. */
interface SolanaUnreadableEffect {
  readonly kind: 'unreadable';
}

interface SolanaMemoEffect {
  readonly kind: 'memo';
  readonly text: string;
}

interface SolanaComputeLimitEffect {
  readonly kind: 'computeLimit';
  readonly units: number;
}

interface SolanaComputePriceEffect {
  readonly kind: 'computePrice';
  /** For each unit. */
  readonly microLamports: bigint;
}

/** What one instruction does, as far as it matters to the one who signs. */
export type SolanaEffect =
  | SolanaTransferEffect
  | SolanaCreateAccountEffect
  | SolanaAssignEffect
  | SolanaAllocateEffect
  | SolanaNonceEffect
  | SolanaMakeRoomEffect
  | SolanaTokenTransferEffect
  | SolanaApproveEffect
  | SolanaNewTokenEffect
  | SolanaSetAuthorityEffect
  | SolanaCloseEffect
  | SolanaUpgradeEffect
  | SolanaTakeExcessEffect
  | SolanaTakeFeesEffect
  | SolanaStakeAuthorizeEffect
  | SolanaStakeLockupEffect
  | SolanaStakeWithdrawEffect
  | SolanaOpenStakeEffect
  | SolanaUnreadableEffect
  | SolanaMemoEffect
  | SolanaComputeLimitEffect
  | SolanaComputePriceEffect;
