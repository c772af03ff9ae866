/*
 * Lays out one swap of the history as a sheet body: a head with logos, title and status chip, a
 * card of facts, and a card of values to copy. It fetches nothing and keeps no state; the labels
 * and the choice of values are worked out from the row on each render, so a newer row is enough to
 * move it on. The amounts pass through swapHistoryLegAmount, whose null makes Leg leave its line
 * out. Tickers and networks come from the row, which falls back to the entry's keys where an asset
 * is unknown.
 */
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { SendInfoRow } from '#/design_system/payment/send_info_row';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { SwapCopyableValue } from '../parts/swap_copyable_value';
import { SwapPairLogos } from '../parts/swap_pair_logos';
import styles from './swap_history_details.module.css';
import type { SwapHistoryRow } from './swap_history_row';
import { swapHistoryLegAmount, swapHistoryTimestamp, swapHistoryTitle } from './swap_history_texts';
import { SwapStatusChip } from './swap_status_chip';
import { WalletBadge } from './wallet_badge';

/** All that is known of a swap: what a provider asks for who is to help with it. */
export function SwapHistoryDetails({ row }: { row: SwapHistoryRow }) {
  const { entry, from, fromNetwork, providerName, to, toNetwork } = row;
  // An empty id stands for no recorded deposit transaction. Once there is one, the deposit address
  // and memo are withheld below, or somebody could pay a second time.
  const isPaidHere = entry.depositTxId !== '';
  // What a backup brought may be a stranger's: nobody is to pay to an address in it.
  const isUnpaid = entry.isOpen && entry.isMadeHere && entry.kind !== 'privatePay' && !isPaidHere;
  // Either sign is enough: a recorded transaction counts before the status has caught up. An entry
  // that still has an unpaid status but carries a transaction id therefore reads "sent", not "you
  // send".
  const hasSent = isPaidHere || !SwapOrderStatus.isUnpaid(entry.status);
  // Success alone counts. A swap that ended in any other way keeps the "you receive" label and its
  // refund address.
  const hasReceived = entry.status === 'success';
  // An empty string means that there is nothing to show, and the render below skips it: a swap
  // without a memo simply has no memo line. The labels double as React keys, so no two entries may
  // share one. The const assertion keeps each entry a pair, which lets the map take it apart into
  // label and value.
  const values = [
    [SwapOrderMessages.orderId, entry.orderId],
    [SwapFormMessages.refundAddress, hasReceived ? '' : entry.refundAddress],
    ...(isUnpaid
      ? [
          [SwapOrderMessages.depositAddress, entry.depositAddress],
          [SwapOrderMessages.memo, entry.depositExtraId],
        ]
      : []),
  ] as const;
  return (
    <div className={styles.details}>
      <div className={styles.head}>
        <SwapPairLogos from={from} to={to} />
        <bdi className={styles.title}>{swapHistoryTitle(row)}</bdi>
        <SwapStatusChip status={entry.status} />
      </div>
      <AccentSurface variant="card" padding="0 18px">
        <dl className={styles.rows}>
          <Leg
            label={hasSent ? SwapOrderMessages.sent : SwapOrderMessages.youSend}
            amount={swapHistoryLegAmount(entry.amountFrom, from)}
            network={fromNetwork}
          />
          <Leg
            label={hasReceived ? SwapOrderMessages.received : SwapOrderMessages.youReceive}
            amount={swapHistoryLegAmount(entry.amountTo, to)}
            network={toNetwork}
          />
          <SendInfoRow label={SwapOrderMessages.provider}>
            <bdi>{providerName}</bdi>
          </SendInfoRow>
          <SendInfoRow label={SwapOrderMessages.wallet}>
            <span className={styles.wallet}>
              <WalletBadge row={row} />
            </span>
          </SendInfoRow>
          <SendInfoRow label={SwapOrderMessages.started}>{swapHistoryTimestamp(entry.createdAt)}</SendInfoRow>
          <SendInfoRow label={SwapOrderMessages.updated}>{swapHistoryTimestamp(entry.updatedAt)}</SendInfoRow>
        </dl>
      </AccentSurface>
      <AccentSurface variant="card" padding="0 18px">
        <div className={styles.rows}>
          {values.map(
            ([label, value]) => value !== '' && <SwapCopyableValue key={label} label={label} value={value} />,
          )}
        </div>
      </AccentSurface>
    </div>
  );
}

interface LegProps {
  readonly label: string;
  /** Null: not known. */
  readonly amount: string | null;
  readonly network: string;
}

/**
 * A null amount drops the whole line, network included, as a network with no amount before it
 * would say nothing. Zero isn't null and is still shown.
 */
function Leg({ label, amount, network }: LegProps) {
  return (
    amount !== null && (
      <SendInfoRow label={label}>
        <bdi>{amount}</bdi> <span className={styles.network}>{network}</span>
      </SendInfoRow>
    )
  );
}
