/** A phrase belongs to another wallet than its backup says. */
export class OtherWalletException extends Error {
  override readonly name = 'OtherWalletException';
}
