export interface PracticeAccount {
  readonly birthHeight: number;
  /** It follows from the phrase, which is not kept: practice transactions are not signed. */
  readonly viewingKey: string;
  readonly unifiedAddress: string;
}

/** What a wallet's file keeps. Notes go by their ids. */
export interface WalletContent {
  /** Null until it is created. */
  readonly account: PracticeAccount | null;
  /** Null before the first scan. */
  readonly scannedHeight: number | null;
  /** Those whose notes are locked. */
  readonly plans: readonly {
    readonly id: number;
    readonly notes: readonly string[];
    readonly expiryHeight: number;
  }[];
  /** All that may have left. */
  readonly sent: readonly SentTransaction[];
}

export interface SentTransaction {
  readonly id: string;
  readonly notes: readonly string[];
  readonly expiryHeight: number;
  /** The history has it before it is mined. */
  readonly isListed: boolean;
}

export const emptyContent: WalletContent = { account: null, scannedHeight: null, plans: [], sent: [] };
