import { ShieldOffIcon } from '#/design_system/icons/icons';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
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
