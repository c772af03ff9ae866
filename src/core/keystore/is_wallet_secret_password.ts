/** 32 bytes in base64url: the last character before the padding carries four bits only. */
const walletSecret = /^[\w-]{42}[AEIMQUYcgkosw048]=$/;

/** Whether the app made this password, so that it is safe without a slow hash. Old wallets may have a person's. */
export function isWalletSecretPassword(password: string): boolean {
  return walletSecret.test(password);
}
