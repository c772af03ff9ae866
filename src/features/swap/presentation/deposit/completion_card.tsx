/*
 * Lays out the card of an ended order from two sources: the order gives status, amount received
 * and hashes, the state gives the assets, the quotes and what the wallet knows of the deposit. The
 * received amount, the network and the payout hash need a successful status, and a refund address
 * needs a refund. The provider and the order id are shown whatever the outcome. Pressing the
 * explorer button goes through open to openLink, whose errors end in the log and leave the card as
 * it is.
 */
import { openLink } from '#/core/sharing/open_link';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { AppLogger } from '#/core/utils/logger';
import { OpenInNewIcon } from '#/design_system/icons/icons';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { SwapCopyableValue } from '../parts/swap_copyable_value';
import type { UnifiedSwapState } from '../unified_swap_state';
import { OrderAmount } from './order_amount';
import styles from './order_lines.module.css';
import { outcomeNote } from './outcome_note';
import { swapOrderLink } from './swap_order_link';

interface CompletionCardProps {
  readonly state: UnifiedSwapState;
  readonly order: ProviderOrder;
}

/** What came out of an order that has ended, and where it can be looked up. */
export function CompletionCard({ state, order }: CompletionCardProps) {
  const { depositTxId, isPaidFromOutside, quotes, to } = state;
  const { amountTo, id, payoutHash, provider, status } = order;
  const isOk = SwapOrderStatus.isOk(status);
  // Null for a status other than failed, refunded or expired, so a successful order starts with
  // its figure instead.
  const note = outcomeNote(state, order);
  const link = swapOrderLink(order, to);
  // An unset id is an empty string, not null, so this has to be || for the order's own hash to
  // step in. The id known to the wallet wins when both exist.
  const depositHash = depositTxId || order.depositHash;
  // Trimmed, so that an address of mere spaces counts as none and gets no row. outcomeNote tests
  // the same condition before it speaks of an address, and the two have to stay in step.
  const refundAddress = status === 'refunded' && isPaidFromOutside ? state.refundAddress.trim() : '';
  return (
    <AccentSurface variant="card" padding="0 18px">
      {note && (
        <p className={styles.text} data-key={note.viewKey}>
          {note.text}
        </p>
      )}
      {isOk && amountTo !== null && (
        <div className={styles.figure}>
          <OrderAmount
            label={SwapOrderMessages.youReceived}
            amount={amountTo}
            asset={to}
            viewKey="swap_order_received"
          />
        </div>
      )}
      <dl className={styles.rows}>
        {isOk && <SendInfoRow label={SwapOrderMessages.network}>{to.networkLabel}</SendInfoRow>}
        <SendInfoRow label={SwapOrderMessages.provider}>
          <bdi>{quotes.find((quote) => quote.provider === provider)?.name ?? provider}</bdi>
        </SendInfoRow>
      </dl>
      {isOk && payoutHash !== '' && (
        <Copied
          label={SwapOrderMessages.payoutTransaction}
          value={payoutHash}
          viewKey="swap_deposit_payout_tx"
        />
      )}
      {link && (
        <button
          type="button"
          className={styles.link}
          data-key="swap_deposit_explorer"
          data-ripple
          onClick={() => void open(link)}
        >
          {SwapOrderMessages.viewOnExplorer}
          <OpenInNewIcon size={16} />
        </button>
      )}
      {depositHash !== '' && (
        <Copied label={SwapOrderMessages.depositTransaction} value={depositHash} viewKey="swap_deposit_tx" />
      )}
      {refundAddress !== '' && (
        <Copied
          label={SwapFormMessages.refundAddress}
          value={refundAddress}
          viewKey="swap_order_refund_address"
        />
      )}
      <Copied label={SwapOrderMessages.orderId} value={id} viewKey="swap_order_id" />
    </AccentSurface>
  );
}

/**
 * Takes the props of SwapCopyableValue whole and passes them on; it adds only the spacing around
 * them.
 */
function Copied(value: { readonly label: string; readonly value: string; readonly viewKey: string }) {
  return (
    <div className={styles.copied}>
      <SwapCopyableValue {...value} />
    </div>
  );
}

async function open(link: string): Promise<void> {
  await openLink(link, (error) => AppLogger.w(`Could not open explorer (ignored): ${error}`));
}
