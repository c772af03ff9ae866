/*
 * Lists what an order should bring, on which network, and the id to quote to its provider. It
 * reads the order and the target asset alone, without the state of the screen, and leaves it to
 * the caller whether the status gets a row.
 */
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { FigureWithApprox } from '#/design_system/figures/figure_with_approx';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { SwapStatusChip } from '../history/swap_status_chip';
import { swapAmountText } from '../parts/swap_amount_text';
import { SwapCopyableValue } from '../parts/swap_copyable_value';
import styles from './order_lines.module.css';

interface OrderDetailsCardProps {
  readonly order: ProviderOrder;
  readonly to: SwapAsset;
  /**
   * OrderProgress passes false exactly when ProcessingCard stands above, which already has the
   * status as its title.
   */
  readonly hasStatus: boolean;
}

/** What the order brings, and by which name the provider knows it. */
export function OrderDetailsCard({ order, to, hasStatus }: OrderDetailsCardProps) {
  // A null amountTo means that the payout isn't known, and its row is left out rather than shown
  // as zero.
  const { amountTo, id, status } = order;
  return (
    <AccentSurface variant="card" padding="0 18px">
      <dl className={styles.rows}>
        {hasStatus && (
          <SendInfoRow label={SwapOrderMessages.status}>
            <SwapStatusChip status={status} />
          </SendInfoRow>
        )}
        {amountTo !== null && (
          <SendInfoRow label={SwapOrderMessages.youReceive} viewKey="swap_order_receive">
            <FigureWithApprox figure={swapAmountText(amountTo, to)} />
          </SendInfoRow>
        )}
        <SendInfoRow label={SwapOrderMessages.network}>{to.networkLabel}</SendInfoRow>
      </dl>
      <div className={styles.copied}>
        <SwapCopyableValue label={SwapOrderMessages.orderId} value={id} viewKey="swap_order_id" />
      </div>
    </AccentSurface>
  );
}
