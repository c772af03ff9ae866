import type { ReactNode } from 'react';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type { DappMessageRequest } from '../../frame/provider_requests';
import { DappApprovalView } from './dapp_approval_view';
import { DappNote } from './dapp_note';
import { DappWarning } from './dapp_warning';
import { ForeignMessageWarning } from './foreign_sign_in_warning';
import type { ProviderSheets } from './provider_sheets';
import type { RequestViewProps } from './request_view_props';
import { StrangerText } from './stranger_text';

interface DappSignViewProps extends Omit<RequestViewProps<DappMessageRequest>, 'request'> {
  readonly request: Pick<DappMessageRequest, 'message' | 'requester'>;
  readonly sheets: ProviderSheets;
  /** It can mean more than it says. */
  readonly isUnseen?: boolean;
  /** Above the message. */
  readonly children?: ReactNode;
}

/** Longer than what sites have people sign to log in. Some markets take orders that are written so. */
const programText = /^[\w.+/=-]{65,}$/;

/** A message that is no more than that: all of it is there to be read. */
export function DappSignView({ request, sheets, children, isUnseen = false, ...view }: DappSignViewProps) {
  const { message, requester } = request;
  const keyPrefix = `${sheets.keyPrefix}_sign`;
  return (
    <DappApprovalView
      {...view}
      title={AccountDappMessages.signTitle}
      requester={requester}
      bodyFor={sheets.signBody}
      network={sheets.network}
      approveLabel={AccountDappMessages.sign}
      denyLabel={DappMessages.reject}
      denyName="reject"
      keyPrefix={keyPrefix}
    >
      {children}
      <ForeignMessageWarning
        message={message}
        host={requester.host}
        viewKey={`${keyPrefix}_domain_mismatch`}
      />
      <StrangerText
        label={DappMessages.message}
        text={message.text}
        isCode
        viewKey={`${keyPrefix}_message`}
      />
      {message.isHex && <DappNote text={AccountDappMessages.hexNotice} viewKey={`${keyPrefix}_hex_notice`} />}
      <DappWarning
        kind="note"
        text={
          message.isHex || isUnseen || programText.test(message.text)
            ? AccountDappMessages.unseenSignature
            : AccountDappMessages.trustWarning
        }
      />
    </DappApprovalView>
  );
}
