import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { BrowserMessages } from '#/l10n/browser_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { ProviderMessages } from '#/l10n/provider_messages';
import type { EthTransactionApproval } from '../../../ethereum/eth_requests';
import { AllowanceWarning } from '../allowance_rows';
import { CollectibleWarning } from '../collectible_warning';
import { DappApprovalView } from '../dapp_approval_view';
import { DappWarning } from '../dapp_warning';
import type { RequestViewProps } from '../request_view_props';
import { ShownData } from '../shown_data';
import { EthIntentRows, shownAllowanceOf } from './eth_intent_rows';
import { ethSheets } from './eth_sheets';
import { ethTransactionTitles } from './eth_transaction_titles';
import { WeiAmount } from './wei_amount';

export function EthTransactionView({ request, ...view }: RequestViewProps<EthTransactionApproval>) {
  const { requester, transaction } = request;
  const { callsOwnProgram, data, intent, isRepeated, staged } = transaction;
  const { amount, fee, maxFee } = staged;
  const call = (intent.kind === 'contractCall' && intent.ofToken) || intent;
  return (
    <DappApprovalView
      {...view}
      title={ethTransactionTitles[intent.kind]}
      requester={requester}
      bodyFor={BrowserMessages.xBrowserSpendBody}
      network={ethSheets.network}
      rows={
        <>
          <EthIntentRows intent={intent} />
          <SendInfoRow label={DappMessages.networkFee} viewKey="eth_tx_fee">
            <WeiAmount wei={fee} isApproximate />
          </SendInfoRow>
          <SendInfoRow label={ProviderMessages.maxFee}>
            <WeiAmount wei={maxFee} isApproximate />
          </SendInfoRow>
          {amount > 0n && (
            <SendInfoRow label={ProviderMessages.total} isEmphasized viewKey="eth_tx_total">
              <WeiAmount wei={amount + fee} isApproximate />
            </SendInfoRow>
          )}
        </>
      }
      addition={
        data !== '0x' && (
          <ShownData read={() => data} height={120} toggleKey="eth_tx_toggle_data" viewKey="eth_tx_data" />
        )
      }
      approveLabel={DappMessages.approve}
      denyLabel={DappMessages.reject}
      denyName="reject"
      keyPrefix="eth_tx"
    >
      {isRepeated && (
        <DappWarning kind="note" text={DappMessages.approvedBefore} viewKey="eth_tx_approved_before" />
      )}
      {callsOwnProgram && (
        <DappWarning kind="danger" text={ProviderMessages.callsOwnProgram} viewKey="eth_tx_own_program" />
      )}
      {call.kind === 'contractCall' && !callsOwnProgram && (
        <DappWarning kind="note" text={ProviderMessages.unseen} viewKey="eth_tx_unseen" />
      )}
      {call.kind === 'tokenApprove' && (
        <AllowanceWarning
          allowance={shownAllowanceOf(call)}
          requester={requester}
          viewKey="eth_tx_unlimited_warning"
        />
      )}
      {(call.kind === 'tokenTransfer' || (call.kind === 'tokenApprove' && !call.unlimited)) && (
        <CollectibleWarning
          token={call.token}
          decimals={call.decimals}
          amount={call.kind === 'tokenTransfer' ? call.amount : call.allowance}
          number={call.kind === 'tokenTransfer' ? call.number : null}
          viewKey="eth_tx_collectible"
        />
      )}
    </DappApprovalView>
  );
}
