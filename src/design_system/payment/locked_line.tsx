/*
 * Draws a line with the locked part of a balance, the total less what is unlocked, and nothing
 * when no part is locked.
 */
import type { AssetBalance } from '#/core/assets/asset_balance';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { SendMessages } from '#/l10n/send_messages';
import { LockIcon } from '../icons/icons';
import styles from './locked_line.module.css';

/** What is there and can't be spent yet. */
export function LockedLine({ asset, total, unlocked }: Pick<AssetBalance, 'asset' | 'total' | 'unlocked'>) {
  const amount = AmountFormatter.format(total - unlocked, asset, { group: true });
  // The comparison yields a boolean, so React draws nothing for false, where a bare difference
  // could print a zero.
  return (
    total > unlocked && (
      <p className={styles.locked}>
        <LockIcon size={14} />
        <span>{SendMessages.sendLocked(amount, asset.ticker)}</span>
      </p>
    )
  );
}
