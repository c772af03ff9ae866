/*
 * Draws a small button with a lock, the locked share of the balance and a fill that shows how far
 * the unlocking is. The summary supplies the share, the progress and the lines that a screen
 * reader gets.
 */
import type { LockedBalanceSummary } from '#/core/sync/locked_balance_summary';
import { LockIcon } from '#/design_system/icons/icons';
import { HomeMessages } from '#/l10n/home_messages';
import { useNow } from '#/toolkit/use_now';
import styles from './locked_balance_badge.module.css';
import { lockedBalanceLines } from './locked_balance_texts';

interface LockedBalanceBadgeProps {
  readonly summary: LockedBalanceSummary;
  /** Hides the locked share too. */
  readonly hideAmounts: boolean;
  /**
   * Without it the badge is disabled and only informs.
   */
  readonly onTap?: () => void;
}

/** The locked share of the balance. It fills like a progress bar while the slowest transfer confirms. */
export function LockedBalanceBadge({ summary, hideAmounts, onTap }: LockedBalanceBadgeProps) {
  // One moment for both the fill and the spoken lines, so that they can't disagree.
  const now = useNow(summary.sample !== null);
  const share = hideAmounts ? '' : summary.lockedShareText;
  // An empty share stays empty instead of becoming a message around nothing. The badge is then
  // marked as bare, and the label leaves the share out.
  const text = share && HomeMessages.lockedShare(share);
  return (
    <button
      type="button"
      className={styles.badge}
      style={{ '--filled': `${summary.progressAt(now) * 100}%` }}
      title={HomeMessages.lockedBadgeHint}
      aria-label={[text, ...lockedBalanceLines(summary, hideAmounts, now)].filter(Boolean).join('. ')}
      disabled={!onTap}
      data-bare={text === ''}
      data-key="home_locked_badge"
      onClick={onTap}
    >
      <LockIcon size={12} strokeWidth={2.5} />
      {text}
    </button>
  );
}
