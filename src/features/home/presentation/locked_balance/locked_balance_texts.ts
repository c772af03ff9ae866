import { sanitizeTokenText } from '#/core/assets/sanitize_token_text';
import { AmountFormatter } from '#/core/money/amount_formatter';
import type { AssetPortion, LockedBalanceSummary } from '#/core/sync/locked_balance_summary';
import { HomeMessages } from '#/l10n/home_messages';
import { amountMask } from '../amount_mask';

const shownPortions = 2;

/** All that the sheet says, for a screen reader. */
export function lockedBalanceLines(
  summary: LockedBalanceSummary,
  hideAmounts: boolean,
  now: Date,
): readonly string[] {
  return [
    HomeMessages.lockedAvailable,
    availableAmountsText(summary, hideAmounts),
    lockedAmountsText(summary, hideAmounts),
    lockedEtaText(summary, now),
    lockedConfirmationsText(summary),
  ].filter((line) => line !== null);
}

export function availableAmountsText({ unlocked }: LockedBalanceSummary, hideAmounts: boolean): string {
  if (hideAmounts) {
    return amountMask;
  }
  return unlocked.length === 0 ? HomeMessages.lockedNothingAvailable : portionsText(unlocked);
}

export function lockedAmountsText({ locked }: LockedBalanceSummary, hideAmounts: boolean): string {
  return HomeMessages.lockedAmountsLocked(hideAmounts ? amountMask : portionsText(locked));
}

/** Null where one confirmation is enough, or no transfer explains the lock. */
export function lockedConfirmationsText({
  confirmationsRequired: required,
  sample,
}: LockedBalanceSummary): string | null {
  if (required <= 1 || !sample) {
    return null;
  }
  const done = Math.min(Math.max(required - sample.blocksMissing, 0), required);
  return HomeMessages.lockedConfirmations(done, required);
}

/** Null when no transfer explains the lock. */
export function lockedEtaText(summary: LockedBalanceSummary, now: Date): string | null {
  const eta = summary.etaAt(now);
  switch (eta?.kind) {
    case undefined:
      return null;
    case 'imminent':
      return HomeMessages.lockedUnlocksAnyMoment;
    case 'underMinute':
      return HomeMessages.lockedUnlocksUnderMinute;
    case 'minutes':
      return HomeMessages.lockedUnlocksInMin(eta.minutes);
  }
}

/** "1,234.5 ZANO · 20 tdUSD +1 more"; lines break only between these three. */
function portionsText(portions: readonly AssetPortion[]): string {
  const shown = portions.slice(0, shownPortions).map(portionText).join('\u00a0· ');
  const more = portions.length - shownPortions;
  return more > 0 ? `${shown} ${unbroken(HomeMessages.lockedMoreAssets(more))}` : shown;
}

function portionText({ asset, amount }: AssetPortion): string {
  const figure = AmountFormatter.format(amount, asset, { group: true, displayDecimals: 4 });
  // Isolated: a stranger's text that runs the other way would take the next amount to its side.
  return unbroken(`${figure} \u2068${sanitizeTokenText(asset.ticker)}\u2069`);
}

function unbroken(text: string): string {
  return text.replaceAll(' ', '\u00a0');
}
