/*
 * Lists the terms of a payment as rows, from the network down to the total. Rows that only some
 * chains need appear when their value is there: not null for the terms of the chain, not empty for
 * pools and the message. The one control is the switch for transparent funds. Its position comes
 * from `paysFromTransparentFunds`, and it can be moved only while that agrees with the stored
 * choice and the caller has passed a handler.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { amountText } from '#/core/money/amount_text';
import { networkFeeModel } from '#/core/money/network_fee_model';
import type { TransferRequest } from '#/core/payments/transfer_request';
import type { PoolName } from '#/core/wallet/pool_name';
import { GradientToggle } from '#/design_system/controls/gradient_toggle';
import { FigureWithApprox } from '#/design_system/figures/figure_with_approx';
import { SendInfoCard } from '#/design_system/payment/send_info_card';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { SendMessages } from '#/l10n/send_messages';
import { sendFeeApprox, sendFeeText } from '../send_fee_texts';
import type { SendState } from '../send_state';
import styles from './send_terms_card.module.css';
import { sendTotal } from './send_total';

interface SendTermsCardProps {
  readonly state: SendState;
  readonly request: TransferRequest;
  /** Left out: it can't be changed now. */
  readonly onIncludeTransparentChanged?: (isIncluded: boolean) => void;
}

/** On what terms the payment goes. Most chains have some of their own. */
export function SendTermsCard({ state, request, onIncludeTransparentChanged }: SendTermsCardProps) {
  const { coin, feeCeilingAtomic, includeTransparentFunds, offersTransparentFunds } = state;
  // What the payment really spends, which can differ from the stored choice. Both are kept, as
  // comparing them decides whether the switch can be moved.
  const spendsTransparentFunds = paysFromTransparentFunds(state);
  const { onChainComment, sendTerms, sourcePools, usdPrices, usesMemoField } = state;
  // Null means that the payment has no such term, and its row is left out. Zero isn't null and
  // would be shown.
  const { accountSetup, memo, recipientGets } = sendTerms;
  const { asset, fee } = request;
  // The fee, its ceiling and the account setup are written in this coin even when a token is sent;
  // what the recipient gets is written in `asset`. Mixing them up would put the decimals in the
  // wrong place.
  const native = nativeAsset(coin);
  // Can come in two parts: `plus` is null when `text` says it all, and otherwise stands on a line
  // below it.
  const total = sendTotal(coin, request, accountSetup);
  return (
    <SendInfoCard>
      <SendInfoRow label={SendMessages.network}>{coin.displayName}</SendInfoRow>
      {recipientGets !== null && (
        <SendInfoRow
          label={SendMessages.recipientGets}
          hint={SendMessages.tokenTakesFee}
          viewKey="send_review_recipient_gets"
        >
          <FigureWithApprox figure={amountText(recipientGets, asset)} />
        </SendInfoRow>
      )}
      {sourcePools.length > 0 && (
        <SendInfoRow label={SendMessages.paidFrom} viewKey="send_review_paid_from">
          {paidFrom(sourcePools)}
        </SendInfoRow>
      )}
      {usesMemoField && onChainComment !== '' && (
        <SendInfoRow
          label={SendMessages.memoTitle}
          hint={SendMessages.memoPrivacy}
          viewKey="send_review_message"
        >
          <bdi className={styles.text}>{onChainComment}</bdi>
        </SendInfoRow>
      )}
      {memo !== null && (
        <SendInfoRow
          label={SendMessages.publicMemo}
          hint={SendMessages.publicMemoNote}
          viewKey="send_review_public_memo"
        >
          <bdi className={styles.text}>{memo}</bdi>
        </SendInfoRow>
      )}
      {offersTransparentFunds && (
        <SendInfoRow
          label={SendMessages.includeTransparentFunds}
          hint={SendMessages.includeTransparentNote}
          isLabelWide
        >
          <GradientToggle
            value={spendsTransparentFunds}
            // Where the payment can't do without them, or there are none, there is no choice.
            onChanged={
              spendsTransparentFunds === includeTransparentFunds ? onIncludeTransparentChanged : undefined
            }
            semanticLabel={SendMessages.includeTransparentFunds}
            viewKey="send_review_include_transparent"
          />
        </SendInfoRow>
      )}
      <SendInfoRow label={SendMessages.networkFee} viewKey="send_review_fee">
        <FigureWithApprox
          figure={sendFeeText(fee, native, networkFeeModel(coin))}
          approx={sendFeeApprox(coin, fee, usdPrices)}
        />
        {feeCeilingAtomic !== null && feeCeilingAtomic > fee && (
          <bdi className={styles.below} data-key="send_review_fee_ceiling">
            {SendMessages.sendFeeUpTo(amountText(feeCeilingAtomic, native))}
          </bdi>
        )}
      </SendInfoRow>
      {accountSetup !== null && (
        <SendInfoRow
          label={SendMessages.accountSetup}
          hint={SendMessages.sendReviewAccountSetupCaption(asset.ticker)}
          viewKey="send_review_account_setup"
        >
          <FigureWithApprox
            figure={amountText(accountSetup, native, { displayDecimals: native.decimals })}
            approx={sendFeeApprox(coin, accountSetup, usdPrices)}
          />
        </SendInfoRow>
      )}
      <SendInfoRow label={SendMessages.total} isEmphasized viewKey="send_review_total">
        <FigureWithApprox figure={total.text} />
        {total.plus !== null && (
          <bdi className={styles.below}>{SendMessages.sendReviewTotalPlus(total.plus)}</bdi>
        )}
      </SendInfoRow>
    </SendInfoCard>
  );
}

/** All there is, or more than is shielded, may take them without having been told to. */
function paysFromTransparentFunds(state: SendState): boolean {
  const { includeTransparentFunds, replanning, sendsAll, sourcePools } = state;
  // The pools count only once there are some and no replan is running. Until then the switch shows
  // the stored choice, so it follows a tap without waiting for the new plan.
  const isTold = sourcePools.length > 0 && !replanning;
  // With the choice false and pools of orchard and transparent, this is true: the switch is on
  // and, as the two differ, locked. Sending everything with the choice true and orchard alone
  // gives false, locked as well. A partial payment with the choice true stays true even if no
  // transparent funds are used, so that the choice can still be taken back.
  return isTold && (sendsAll || !includeTransparentFunds)
    ? sourcePools.includes('transparent')
    : includeTransparentFunds;
}

/**
 * Needs at least one pool: an empty list would read as shielded. The card keeps to this by leaving
 * the row out when there are none.
 */
function paidFrom(pools: readonly PoolName[]): string {
  if (!pools.includes('transparent')) {
    return SendMessages.shieldedFunds;
  }
  // Transparent is known to be in the list here, so a second entry must be a shielded pool,
  // provided that none is listed twice. Transparent alone reads as transparent funds, orchard and
  // transparent as mixed.
  return pools.length > 1 ? SendMessages.mixedFunds : SendMessages.transparentFunds;
}
