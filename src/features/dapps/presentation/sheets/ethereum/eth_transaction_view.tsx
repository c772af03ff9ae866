/*
 * Draws the approval sheet for one Ethereum transaction. The title and the rows come from the
 * intent as decoded, while mainIntentOf picks the one that decides about token warnings and about
 * where the rows stand. What leaves as a payment goes into a slot above the warnings; an approval
 * or a call without value goes among the ordinary rows. The warnings partly exclude one another,
 * so that a call gets no vague note beside a stronger one.
 */
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type { EthTransactionApproval } from '../../../ethereum/eth_requests';
import { isTokenIntent, mainIntentOf } from '../../../tokens/token_intent';
import { CallDataRows } from '../contract_call_rows';
import { DappApprovalView } from '../dapp_approval_view';
import { DappWarning } from '../dapp_warning';
import { HeldRow } from '../held_row';
import type { RequestViewProps } from '../request_view_props';
import { ShownData } from '../shown_data';
import { TokenWarnings } from '../token_warnings';
import { EthIntentRows } from './eth_intent_rows';
import { ethSheets } from './eth_sheets';
import { ethTransactionTitles } from './eth_transaction_titles';
import { WeiAmount } from './wei_amount';

export function EthTransactionView({ request, ...view }: RequestViewProps<EthTransactionApproval>) {
  const { requester, transaction } = request;
  const { callsNobody, callsOwnProgram, data, held, intent, isRepeated, staged } = transaction;
  // The total adds the expected fee, not the maximum: 1 ETH with a fee of 0.000021 ETH comes to
  // 1.000021 ETH. A transaction that sends no ether has no total row.
  const { amount, fee, maxFee } = staged;
  const main = mainIntentOf(intent);
  // Set when the call swaps ether for its wrapped token or back. Such a call is understood, so it
  // needs neither the call data rows nor the note that nobody can look into it.
  const wrapping = main.kind === 'contractCall' ? main.wrapping : null;
  // The identity check keeps the rows out of the payment slot when the main intent is another than
  // the decoded one. A contract call counts as a payment if it sends ether or wraps, the other
  // kinds unless they are approvals.
  const isPayment =
    main === intent &&
    (main.kind === 'contractCall' ? main.value > 0n || wrapping : main.kind !== 'tokenApprove');
  const rows = <EthIntentRows intent={intent} holdings={requester.holdings} />;
  return (
    <DappApprovalView
      {...view}
      title={ethTransactionTitles[intent.kind]}
      requester={requester}
      bodyFor={DappMessages.xBrowserSpendBody}
      network={ethSheets.network}
      payment={isPayment && rows}
      rows={
        <>
          {!isPayment && rows}
          {held && (
            <HeldRow
              held={held.amount}
              decimals={held.token?.decimals ?? held.decimals ?? null}
              ticker={held.token?.ticker ?? null}
              viewKey="eth_tx_held"
            />
          )}
          {intent.kind === 'contractCall' && !wrapping && <CallDataRows {...intent} />}
          <SendInfoRow label={DappMessages.networkFee} viewKey="eth_tx_fee">
            <WeiAmount wei={fee} isApproximate />
          </SendInfoRow>
          <SendInfoRow label={AccountDappMessages.maxFee}>
            <WeiAmount wei={maxFee} isApproximate />
          </SendInfoRow>
          {amount > 0n && (
            <SendInfoRow label={AccountDappMessages.total} isEmphasized viewKey="eth_tx_total">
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
        <DappWarning kind="danger" text={AccountDappMessages.callsOwnProgram} viewKey="eth_tx_own_program" />
      )}
      {callsNobody && (
        <DappWarning kind="danger" text={AccountDappMessages.callsNobody} viewKey="eth_tx_no_contract" />
      )}
      {main.kind === 'contractCall' && !wrapping && !callsOwnProgram && !callsNobody && (
        <DappWarning kind="note" text={AccountDappMessages.unseen} viewKey="eth_tx_unseen" />
      )}
      {isTokenIntent(main) && !callsNobody && (
        <TokenWarnings intent={main} requester={requester} keyPrefix="eth_tx" />
      )}
    </DappApprovalView>
  );
}
