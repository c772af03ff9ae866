/*
 * Tells how far the wallet's own deposit is, and adds its transaction id once there is one. The
 * number of lines for the id reaches the stylesheet through the custom property --lines.
 */
import { CoinType } from '#/core/coins/coin_type';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { SwapCopyableValue } from '../parts/swap_copyable_value';
import type { UnifiedSwapState } from '../unified_swap_state';
import styles from './order_lines.module.css';

/** What the wallet has done with the deposit. */
export function OffboardCard({ state: { depositTxId, from, status } }: { state: UnifiedSwapState }) {
  // Signatures of Solana are longer than the hashes of all other chains.
  const lines = from.network === CoinType.solana.ticker ? 3 : 2;
  return (
    <AccentSurface variant="card" padding="0 18px">
      <p className={styles.text}>{textOf(depositTxId, status === 'depositing')}</p>
      <div className={styles.copied} style={{ '--lines': lines }}>
        {depositTxId !== '' && (
          <SwapCopyableValue
            label={SwapOrderMessages.depositTransaction}
            value={depositTxId}
            viewKey="swap_deposit_tx"
          />
        )}
      </div>
    </AccentSurface>
  );
}

/**
 * An id settles it, even while the status is still depositing. Without one, the deposit is either
 * being sent or its outcome has yet to be checked, as after a restart in the middle of sending.
 */
function textOf(depositTxId: string, isSending: boolean): string {
  if (depositTxId !== '') {
    return SwapOrderMessages.depositSent;
  }
  return isSending ? SwapOrderMessages.depositBeingSent : SwapOrderMessages.depositUnchecked;
}
