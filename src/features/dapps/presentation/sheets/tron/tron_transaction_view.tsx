import { TimerOffIcon } from '#/design_system/icons/icons';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { BrowserMessages } from '#/l10n/browser_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { ProviderMessages } from '#/l10n/provider_messages';
import { TronDappMessages } from '#/l10n/tron_dapp_messages';
import { useCountdown } from '#/toolkit/use_countdown';
import type { TronTransactionApproval } from '../../../tron/tron_requests';
import { AllowanceWarning } from '../allowance_rows';
import { CollectibleWarning } from '../collectible_warning';
import { DappApprovalView } from '../dapp_approval_view';
import { DappWarning } from '../dapp_warning';
import type { RequestViewProps } from '../request_view_props';
import { ShownData } from '../shown_data';
import { TronFeeRows } from './tron_fee_rows';
import { shownAllowanceOf, TronIntentRows } from './tron_intent_rows';
import { tronTransactionTitles } from './tron_transaction_titles';

export function TronTransactionView({ request, ...view }: RequestViewProps<TronTransactionApproval>) {
  const { earlier, intent, isRepeated, quote, requester } = request;
  const call = (intent.kind === 'contractCall' && intent.ofToken) || intent;
  const secondsLeft = useCountdown(request);
  const isExpired = secondsLeft === 0;
  return (
    <DappApprovalView
      {...view}
      title={tronTransactionTitles[intent.kind]}
      requester={requester}
      bodyFor={BrowserMessages.xBrowserSpendBody}
      network={TronDappMessages.network}
      rows={
        <>
          <TronIntentRows intent={intent} />
          <TronFeeRows quote={quote} spentSun={spentSunOf(request)} />
          {!isExpired && (
            <SendInfoRow label={TronDappMessages.expiresIn} viewKey="tron_tx_expires">
              {BrowserMessages.xBrowserTronTxExpiresSeconds(secondsLeft)}
            </SendInfoRow>
          )}
        </>
      }
      addition={
        intent.kind === 'contractCall' &&
        intent.data !== '' && (
          <ShownData
            read={() => intent.data}
            height={120}
            toggleKey="tron_tx_toggle_data"
            viewKey="tron_tx_data"
          />
        )
      }
      approveLabel={DappMessages.approve}
      isApprovable={!isExpired}
      denyLabel={DappMessages.reject}
      denyName="reject"
      keyPrefix="tron_tx"
    >
      {isExpired && (
        <DappWarning
          kind="danger"
          icon={TimerOffIcon}
          text={TronDappMessages.expired}
          viewKey="tron_tx_expired"
        />
      )}
      {(earlier || isRepeated) && (
        <DappWarning
          kind="note"
          text={earlier ? TronDappMessages.signedBefore[earlier] : DappMessages.approvedBefore}
          viewKey="tron_tx_signed_before"
        />
      )}
      {call.kind === 'contractCall' && (
        <DappWarning kind="note" text={ProviderMessages.unseen} viewKey="tron_tx_unseen" />
      )}
      {call.kind === 'tokenApprove' && (
        <AllowanceWarning
          allowance={shownAllowanceOf(call)}
          requester={requester}
          viewKey="tron_tx_unlimited_warning"
        />
      )}
      {(call.kind === 'tokenTransfer' || (call.kind === 'tokenApprove' && !call.unlimited)) && (
        <CollectibleWarning
          token={call.token}
          decimals={call.decimals}
          amount={call.amount}
          number={call.kind === 'tokenTransfer' ? call.number : null}
          viewKey="tron_tx_collectible"
        />
      )}
    </DappApprovalView>
  );
}

function spentSunOf({ intent }: TronTransactionApproval): bigint {
  switch (intent.kind) {
    case 'trxTransfer':
      return intent.amount;
    case 'contractCall':
      return intent.callValue;
    default:
      return 0n;
  }
}
