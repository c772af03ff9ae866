/*
 * Picks the sheet for an Ethereum signature: typed data, a personal message that parsed as a
 * sign-in, or a plain message. The last one goes to the sheet shared with other networks and adds
 * the danger that the text may be an order to the account.
 */
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import type { EthSignApproval } from '../../../ethereum/eth_requests';
import { DappSignView } from '../dapp_sign_view';
import { DappWarning } from '../dapp_warning';
import type { RequestViewProps } from '../request_view_props';
import { ethSheets } from './eth_sheets';
import { EthSignInView } from './eth_sign_in_view';
import { EthTypedDataView } from './eth_typed_data_view';

export function EthSignView({ request, ...view }: RequestViewProps<EthSignApproval>) {
  const { requester, subject } = request;
  if (subject.kind === 'typedData') {
    return <EthTypedDataView {...view} requester={requester} subject={subject} />;
  }
  // These fields belong to personal messages, so typed data has to be gone by here.
  const { mayBeHash, mayOrderAccount, message, siwe } = subject;
  return siwe ? (
    <EthSignInView {...view} requester={requester} subject={subject} siwe={siwe} />
  ) : (
    <DappSignView {...view} sheets={ethSheets} request={{ requester, message }} isUnseen={mayBeHash}>
      {mayOrderAccount && (
        <DappWarning
          kind="danger"
          text={AccountDappMessages.mayOrderOwnProgram}
          viewKey="eth_sign_own_program"
        />
      )}
    </DappSignView>
  );
}
