import { ProviderMessages } from '#/l10n/provider_messages';
import type { EthSignApproval } from '../../../ethereum/eth_requests';

/** What a page calls a sign-in for another site is none. */
export function ethSignTitle(subject: EthSignApproval['subject']): string {
  if (subject.kind === 'typedData') {
    return ProviderMessages.signTypedTitle;
  }
  return subject.siwe && !subject.siweDomainMismatch
    ? ProviderMessages.signInTitle
    : ProviderMessages.signTitle;
}
