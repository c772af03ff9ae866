/*
 * Draws the history screen from a state that it is handed: a loading view until the status is
 * 'loaded', then either the list or a note that there are no swaps. It holds no state and passes
 * pulls, taps and the way back to its callbacks, which is how the gallery can show it without a
 * bloc.
 */
import { PullToRefresh } from '#/design_system/controls/pull_to_refresh';
import { HistoryIcon } from '#/design_system/icons/icons';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { LoadingView } from '#/design_system/views/loading_view';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import type { SwapHistoryRow } from './swap_history_row';
import type { SwapHistoryState } from './swap_history_state';
import { SwapHistoryTile } from './swap_history_tile';
import styles from './swap_history_view.module.css';

interface SwapHistoryViewProps {
  readonly state: SwapHistoryState;
  /**
   * Its promise should settle when the refresh is over, as it is handed to PullToRefresh as it is.
   */
  readonly onRefresh: () => Promise<void>;
  readonly onOpen: (row: SwapHistoryRow) => void;
  /**
   * Left out where there is nothing to go back to; the header then gets undefined.
   */
  readonly onBack?: () => void;
}

export function SwapHistoryView({ state, onRefresh, onOpen, onBack }: SwapHistoryViewProps) {
  // The header's small circle follows refreshing alone, so it can turn above rows that are already
  // there. Both 'initial' and 'loading' give the large loading view. The empty note sits inside
  // PullToRefresh too, so somebody without swaps can still pull for them.
  const { refreshing, rows, status } = state;
  return (
    <ZareriBackground>
      <main className={styles.page}>
        <PushScreenHeader
          title={SwapOrderMessages.historyTitle}
          onBack={onBack}
          trailing={
            refreshing && (
              <span className={styles.busy}>
                <ProgressCircle size={18} thickness={2} />
              </span>
            )
          }
        />
        <div className={styles.content}>
          {status === 'loaded' ? (
            <PullToRefresh onRefresh={onRefresh}>
              {rows.length > 0 ? (
                <ul className={styles.list}>
                  {rows.map((row) => (
                    <li key={row.entry.id} className={styles.item}>
                      <SwapHistoryTile row={row} onTap={() => onOpen(row)} />
                    </li>
                  ))}
                </ul>
              ) : (
                <div className={styles.empty} data-key="swap_history_empty">
                  <span className={styles.sign}>
                    <HistoryIcon size={40} />
                  </span>
                  <h2 className={styles.title}>{SwapOrderMessages.noSwaps}</h2>
                  <p className={styles.note}>{SwapOrderMessages.noSwapsNote}</p>
                </div>
              )}
            </PullToRefresh>
          ) : (
            <LoadingView />
          )}
        </div>
      </main>
    </ZareriBackground>
  );
}
