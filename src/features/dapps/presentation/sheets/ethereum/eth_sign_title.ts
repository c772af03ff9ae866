import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import type { EthSignApproval } from '../../../ethereum/eth_requests';

/** What a page calls a sign-in for another site is none. */
export function ethSignTitle(subject: EthSignApproval['subject']): string {
  if (subject.kind === 'typedData') {
    return AccountDappMessages.signTypedTitle;
  }
  return subject.siwe && !subject.siweDomainMismatch
    ? AccountDappMessages.signInTitle
    : AccountDappMessages.signTitle;
}
