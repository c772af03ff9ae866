import { ShieldOffIcon } from '#/design_system/icons/icons';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import type { ReadableMessage } from '../../frame/readable_message';
import { signInDomainIn } from '../../frame/sign_in_domain_in';
import { DappWarning } from './dapp_warning';
import { shownDomain } from './shown_domain';

interface ForeignSignInWarningProps {
  /** For which the page says that the message is. */
  readonly domain: string;
  /** Whose page it is. */
  readonly host: string;
  readonly viewKey: string;
}

/** Whoever has such a signature is let in at the other site in the person's name. */
export function ForeignSignInWarning({ domain, host, viewKey }: ForeignSignInWarningProps) {
  return (
    <DappWarning
      kind="danger"
      icon={ShieldOffIcon}
      text={AccountDappMessages.xBrowserEthSignDomainMismatch(shownDomain(domain), host)}
      viewKey={viewKey}
    />
  );
}

interface ForeignMessageWarningProps extends Omit<ForeignSignInWarningProps, 'domain'> {
  readonly message: ReadableMessage;
}

/** For any message: by some of them people sign in, whatever the page calls them. */
export function ForeignMessageWarning({ host, message, viewKey }: ForeignMessageWarningProps) {
  const domain = signInDomainIn(message);
  const isForeign = domain !== null && domain.toLowerCase() !== host.toLowerCase();
  return isForeign && <ForeignSignInWarning domain={domain} host={host} viewKey={viewKey} />;
}
