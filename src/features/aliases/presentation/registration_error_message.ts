import { AliasMessages } from '#/l10n/alias_messages';

/** Tells the user why an alias was refused, as far as the words of wallet and daemon say so. */
export function registrationErrorMessage(error: unknown, alias: string): string {
  const text = `${error}`.toLowerCase();
  const tells = (...words: readonly string[]) => words.some((word) => text.includes(word));
  if (tells('already') && tells('own', 'registered')) {
    return AliasMessages.ownsOne;
  }
  if (tells('tx_rejected', 'rejected by daemon')) {
    return AliasMessages.oneForEachWallet;
  }
  if (tells('taken', 'exists')) {
    return AliasMessages.isTaken(`@${alias}`);
  }
  if (tells('not_enough_money', 'not enough money', 'insufficient')) {
    return AliasMessages.notEnoughMoney;
  }
  if (tells('not ready', 'starting', 'not open', 'no on-device')) {
    return AliasMessages.walletStarting;
  }
  return AliasMessages.registrationFailed;
}
