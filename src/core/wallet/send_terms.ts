import { Value } from '#/toolkit/value';

/** Solana: what else a payer has to know. Null stands for nothing to tell. */
export class SendTerms extends Value<{
  /** Lamports that go into opening the recipient's account. */
  readonly accountSetup: bigint | null;
  /** Of the payment request. Anyone can read it. */
  readonly memo: string | null;
  /** What is left of the amount when the token itself has taken its fee. */
  readonly recipientGets: bigint | null;
}> {
  static readonly none = new SendTerms({ accountSetup: null, memo: null, recipientGets: null });
}
