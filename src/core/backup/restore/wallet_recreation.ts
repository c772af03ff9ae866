import { Value } from '#/toolkit/value';

interface NamesWallet {
  /** Its id in the registry. */
  readonly walletId: string;
}

interface SaysWhy {
  readonly message: string;
}

export class WalletRecreated extends Value<NamesWallet> {}

/** A wallet of this device has the phrase. */
export class WalletAlreadyHere extends Value<NamesWallet> {}

/** The engines are in use: it may go well later. */
export class WalletRecreationBlocked extends Value<SaysWhy> {}

export class WalletRecreationFailed extends Value<SaysWhy> {}

/** What became of one phrase that was to be a wallet again. */
export type WalletRecreation =
  WalletRecreated | WalletAlreadyHere | WalletRecreationBlocked | WalletRecreationFailed;
