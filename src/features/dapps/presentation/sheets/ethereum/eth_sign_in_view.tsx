/*
 * Draws the approval sheet for a personal message that reads as a sign-in. Title, body and warning
 * hang on one flag, siweDomainMismatch: with it the sheet keeps the sign-in rows, but takes the
 * title and body of a plain signature and adds a warning that gets both the domain and the host.
 * The rows come from the parsed fields, while the addition reads the raw message text, so that
 * people can compare the two.
 */
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type { PersonalMessage } from '../../../ethereum/eth_requests';
import type { SiweFields } from '../../../ethereum/parse_siwe_message';
import type { DappRequester } from '../../../frame/dapp_approval_request';
import { DappApprovalView, type DappApprovalViewProps } from '../dapp_approval_view';
import { ForeignSignInWarning } from '../foreign_sign_in_warning';
import { ShownData } from '../shown_data';
import { StrangerRow } from '../stranger_row';
import { ethSheets } from './eth_sheets';
import { ethSignTitle } from './eth_sign_title';

interface EthSignInViewProps extends Pick<DappApprovalViewProps, 'isCovered' | 'onAnswer'> {
  readonly requester: DappRequester;
  readonly subject: PersonalMessage;
  readonly siwe: SiweFields;
}

export function EthSignInView({ requester, subject, siwe, ...view }: EthSignInViewProps) {
  const { message, siweDomainMismatch: isForeign } = subject;
  // Statement and URI can be null, and then their rows are left out; the domain has a row in each
  // case.
  const { domain, statement, uri } = siwe;
  return (
    <DappApprovalView
      {...view}
      title={ethSignTitle(subject)}
      requester={requester}
      bodyFor={isForeign ? ethSheets.signBody : AccountDappMessages.xBrowserEthSignInBody}
      network={ethSheets.network}
      rows={
        <>
          <StrangerRow label={AccountDappMessages.signingFor} value={domain} isEmphasized />
          {statement !== null && (
            <StrangerRow label={AccountDappMessages.statement} value={statement} isEmphasized />
          )}
          {uri !== null && <StrangerRow label={AccountDappMessages.uri} value={uri} />}
        </>
      }
      addition={
        <ShownData
          read={() => message.text}
          height={200}
          toggleKey="eth_sign_toggle_raw"
          viewKey="eth_sign_raw"
        />
      }
      approveLabel={AccountDappMessages.sign}
      denyLabel={DappMessages.reject}
      denyName="reject"
      keyPrefix="eth_sign"
    >
      {isForeign && (
        <ForeignSignInWarning domain={domain} host={requester.host} viewKey="eth_sign_domain_mismatch" />
      )}
    </DappApprovalView>
  );
}
