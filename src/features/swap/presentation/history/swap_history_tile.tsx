/*
 * Draws one row of the history list as a card that can be tapped: logos and title, then wallet,
 * start time and status chip. The texts come from the same helpers as the details sheet, so both
 * name a swap alike. The tile keeps no state and leaves to its caller what a tap does.
 */
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { SwapPairLogos } from '../parts/swap_pair_logos';
import type { SwapHistoryRow } from './swap_history_row';
import { swapHistoryTimestamp, swapHistoryTitle } from './swap_history_texts';
import styles from './swap_history_tile.module.css';
import { SwapStatusChip } from './swap_status_chip';
import { WalletBadge } from './wallet_badge';

interface SwapHistoryTileProps {
  readonly row: SwapHistoryRow;
  readonly onTap: () => void;
}

/** One swap of the history. */
export function SwapHistoryTile({ row, onTap }: SwapHistoryTileProps) {
  // Either asset may be null here; the title then falls back to tickers from the entry's keys.
  const { entry, from, to } = row;
  return (
    <AccentSurface variant="card" padding="12px 14px" viewKey={`swap_history_${entry.orderId}`} onTap={onTap}>
      <span className={styles.tile}>
        <SwapPairLogos from={from} to={to} />
        <span className={styles.texts}>
          <bdi className={styles.title}>{swapHistoryTitle(row)}</bdi>
          <span className={styles.line}>
            <span className={styles.facts}>
              <WalletBadge row={row} />
              <span>{swapHistoryTimestamp(entry.createdAt)}</span>
            </span>
            <SwapStatusChip status={entry.status} />
          </span>
        </span>
      </span>
    </AccentSurface>
  );
}
