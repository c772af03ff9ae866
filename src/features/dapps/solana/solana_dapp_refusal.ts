/**
 * Tells why a request was turned down, as a fixed reason that callers can tell apart and an
 * optional detail.
 */
export type SolanaRefusalReason =
  | 'malformed'
  | 'notSigner'
  | 'takesAccount'
  | 'handsOverAuthority'
  | 'handsOverStake'
  | 'withdrawsStake'
  | 'closesToOther'
  | 'durableNonce'
  | 'failed'
  | 'expired'
  | 'lookupChanged'
  | 'messageIsTransaction'
  | 'signInMismatch';

/** Why the wallet doesn't sign what a page asks for. */
export class SolanaDappRefusal extends Error {
  override readonly name = 'SolanaDappRefusal';

  constructor(
    readonly reason: SolanaRefusalReason,
    readonly detail: string | null = null,
  ) {
    // A detail is appended, as in `failed: text`; null leaves the reason alone.
    super(detail === null ? reason : `${reason}: ${detail}`);
  }

  override toString(): string {
    return `SolanaDappRefusal(${this.message})`;
  }
}
