/*
 * Builds the sheet on which people approve or reject a Tron transaction. The intent, the quote and
 * the countdown of the request decide on title, rows, call data and warnings, which all go into
 * `DappApprovalView`. When the countdown reaches zero the sheet stays open, but its expiry row
 * gives way to a warning and it can't be approved any more.
 */
import { TimerOffIcon } from '#/design_system/icons/icons';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { TronDappMessages } from '#/l10n/tron_dapp_messages';
import { useCountdown } from '#/toolkit/use_countdown';
import { isTokenIntent, mainIntentOf } from '../../../tokens/token_intent';
import type { TronTransactionApproval } from '../../../tron/tron_requests';
import { CallDataRows } from '../contract_call_rows';
import { DappApprovalView } from '../dapp_approval_view';
import { DappWarning } from '../dapp_warning';
import type { RequestViewProps } from '../request_view_props';
import { ShownData } from '../shown_data';
import { TokenWarnings } from '../token_warnings';
import { TronFeeRows } from './tron_fee_rows';
import { TronIntentRows } from './tron_intent_rows';
import { tronTransactionTitles } from './tron_transaction_titles';

export function TronTransactionView({ request, ...view }: RequestViewProps<TronTransactionApproval>) {
  // `earlier` and `isRepeated` share one note. If both are set, the text for `earlier` wins.
  const { earlier, intent, isRepeated, quote, requester } = request;
  // This can be another object than `intent`. The warnings go by `main`, while title, rows and
  // call data go by `intent`.
  const main = mainIntentOf(intent);
  // Decides where the rows go: into the `payment` slot, or to the head of the other rows, but
  // never both. A call that sends 1 sun counts as a payment, one that sends 0 doesn't, and neither
  // does an approval or an intent whose main intent is a different one.
  const isPayment =
    main === intent && (main.kind === 'contractCall' ? main.callValue > 0n : main.kind !== 'tokenApprove');
  const rows = <TronIntentRows intent={intent} holdings={requester.holdings} />;
  const secondsLeft = useCountdown(request);
  const isExpired = secondsLeft === 0;
  // Call data is hex without a prefix, two digits to a byte, so its length is halved: `ac9650d8`
  // has 8 digits and counts as 4 bytes.
  return (
    <DappApprovalView
      {...view}
      title={tronTransactionTitles[intent.kind]}
      requester={requester}
      bodyFor={DappMessages.xBrowserSpendBody}
      network={TronDappMessages.network}
      payment={isPayment && rows}
      rows={
        <>
          {!isPayment && rows}
          {intent.kind === 'contractCall' && (
            <CallDataRows selector={intent.selector} dataLength={intent.data.length / 2} />
          )}
          <TronFeeRows quote={quote} spentSun={spentSunOf(request)} />
          {!isExpired && (
            <SendInfoRow label={TronDappMessages.expiresIn} viewKey="tron_tx_expires">
              {timeLeftText(secondsLeft)}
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
      {main.kind === 'contractCall' && (
        <DappWarning kind="note" text={AccountDappMessages.unseen} viewKey="tron_tx_unseen" />
      )}
      {isTokenIntent(main) && <TokenWarnings intent={main} requester={requester} keyPrefix="tron_tx" />}
    </DappApprovalView>
  );
}

/**
 * The TRX that the transaction itself moves, in sun and without the fee, which `TronFeeRows` adds.
 */
function spentSunOf({ intent }: TronTransactionApproval): bigint {
  switch (intent.kind) {
    case 'trxTransfer':
      return intent.amount;
    case 'contractCall':
      return intent.callValue;
    // Token amounts are in units of their own and can't be added to TRX. With 0n, the total row is
    // left out.
    default:
      return 0n;
  }
}

/** Whole units, so that it never says more than there is. */
function timeLeftText(seconds: number): string {
  const minutes = Math.floor(seconds / 60);
  // 119 seconds are still told in seconds, and 120 become 2 minutes.
  if (minutes < 2) {
    return TronDappMessages.xBrowserTronTxExpiresSeconds(seconds);
  }
  // 7,199 seconds are 119 minutes, and 7,200 are 2 hours.
  return minutes < 120
    ? TronDappMessages.expiresMinutes(minutes)
    : TronDappMessages.expiresHours(Math.floor(minutes / 60));
}
