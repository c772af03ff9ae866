/*
 * Lays out one incoming payment: logo, amount, known details, the sender's note, the confirmation
 * status and the buttons. Everything is worked out from the props on each render, so a newer
 * transfer or price shows up as soon as the parent passes it in. The transfer's confirmations and
 * the wallet's coin give the progress, which drives both the small state icon and the status
 * panel. Closing and navigating are left to the two callbacks.
 */
import type { Asset } from '#/core/assets/asset';
import { isUsdStablecoin } from '#/core/assets/is_usd_stablecoin';
import { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { FiatFormatter } from '#/core/money/fiat_formatter';
import { ArrivalProgress } from '#/core/sync/arrival_progress';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { isUnreadableZanoComment } from '#/core/wallet/zano/is_unreadable_zano_comment';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { AmountText } from '#/design_system/figures/amount_text';
import { ArrowDownIcon, CheckIcon } from '#/design_system/icons/icons';
import { tint } from '#/design_system/theme/tint';
import { transferPrivacyLabel } from '#/features/history/presentation/transfer_labels';
import { IncomingPaymentMessages } from '#/l10n/incoming_payment_messages';
import { ArrivalStatus } from './arrival_status';
import styles from './incoming_payment_view.module.css';
import { SenderNote } from './sender_note';

interface IncomingPaymentViewProps {
  /** That of the wallet. */
  readonly coin: CoinType;
  readonly transfer: WalletTransfer;
  /** What arrived. */
  readonly asset: Asset;
  /** Of one whole unit of it; null when nobody knows. */
  readonly usdPrice: number | null;
  /**
   * Hides the dollar value as well, since together with the price it would give the amount away.
   */
  readonly hideAmounts: boolean;
  /** Left out when the transaction can't be named. */
  readonly onViewTransaction?: () => void;
  readonly onDone: () => void;
}

/**
 * Made once for the module, as it depends on no prop, and handed to the stylesheet as a custom
 * property.
 */
const panel = { '--panel': tint(0xff14151f) };

/** A payment that has just come in, and how far it is. */
export function IncomingPaymentView({
  coin,
  transfer,
  asset,
  usdPrice,
  hideAmounts,
  onViewTransaction,
  onDone,
}: IncomingPaymentViewProps) {
  const { amount, comment, confirmations, privacy } = transfer;
  // Counted by the wallet's coin even for a token, as a token's transfer confirms on the chain
  // that carries it. A finalAt of 0 means that there is nothing to wait for, and the status panel
  // is left out below.
  const progress = ArrivalProgress.of(confirmations, coin);
  // The check is made for Zano alone; a comment on another chain is shown as it came.
  const isUnreadable = coin === CoinType.zano && isUnreadableZanoComment(comment);
  // Trimmed, so that a comment of nothing but spaces doesn't open an empty card.
  const note = isUnreadable ? '' : comment.trim();
  // There is no value when the price is unknown, when amounts are hidden, or for a dollar
  // stablecoin, where it would only repeat the amount. Otherwise 2 coins at a price of 10 give
  // $20.00. The price is compared with null, so a price of 0 still counts as known.
  const value =
    usdPrice === null || isUsdStablecoin(asset) || hideAmounts
      ? null
      : FiatFormatter.usd(AmountFormatter.toDouble(amount, asset) * usdPrice);
  // A null value passes through the && and is filtered out with a missing privacy label. With
  // nothing left, the whole line is not drawn. The texts also serve as React keys below, so they
  // have to differ from each other.
  const details = [
    value && IncomingPaymentMessages.walletReceivedApprox(value),
    transferPrivacyLabel(privacy),
  ].filter((text) => text !== null);
  // The check mark comes as soon as the money can be spent, not only once the payment is final.
  const StateIcon = progress.phase === 'confirming' ? ArrowDownIcon : CheckIcon;
  return (
    <div className={styles.view} style={panel}>
      <div className={styles.badge}>
        <AssetLogo asset={asset} size={60} />
        <span className={styles.state} data-phase={progress.phase}>
          <StateIcon size={16} strokeWidth={3} />
        </span>
      </div>
      <h2 className={styles.amount} data-key="incoming_payment_amount">
        <AmountText
          amount={amount}
          asset={asset}
          prefix="+"
          suffix={` ${asset.ticker}`}
          hidden={hideAmounts}
          autoShrink
        />
      </h2>
      {details.length > 0 && (
        <p className={styles.details} data-key="incoming_payment_details">
          {details.map((text, index) => (
            <span key={text}>
              {index > 0 && <span className={styles.separator}> </span>}
              <bdi className={styles.detail}>{text}</bdi>
            </span>
          ))}
        </p>
      )}
      <div className={styles.panels}>
        {note !== '' && <SenderNote note={note} />}
        {progress.finalAt > 0 && <ArrivalStatus progress={progress} />}
      </div>
      <ZareriCtaButton
        label={IncomingPaymentMessages.done}
        onPressed={onDone}
        viewKey="incoming_payment_done"
      />
      {onViewTransaction && (
        <button
          type="button"
          className={styles.link}
          data-key="incoming_payment_view"
          onClick={onViewTransaction}
        >
          {IncomingPaymentMessages.viewTransaction}
        </button>
      )}
    </div>
  );
}
