/*
 * Turns staking amounts, waiting times and states into words for the screen. Both amount functions
 * ask for the session's staking asset on each call, so their results depend on that shared state.
 */
import { AmountFormatter } from '#/core/money/amount_formatter';
import { amountText } from '#/core/money/amount_text';
import type { StakeStatus } from '#/core/wallet/staking_snapshot';
import { sendApproxUsd } from '#/design_system/payment/send_approx_usd';
import { StakingMessages } from '#/l10n/staking_messages';
import { sessionStakingAsset } from '../domain/session_staking_asset';

const minuteMs = 60_000;

export function stakingAmountText(amount: bigint): string {
  return amountText(amount, sessionStakingAsset());
}

/** Null without a price. */
export function stakingApproxUsd(amount: bigint, usdPrice: number | null): string | null {
  return usdPrice === null
    ? null
    : sendApproxUsd(AmountFormatter.toDouble(amount, sessionStakingAsset()) * usdPrice);
}

/** How long it takes until then, roughly; null when that is less than a minute, past or unknown. */
export function stakingEta(moment: Date | null, now = new Date()): string | null {
  // Truncation leaves 59 seconds at 0 minutes, and a missing moment counts as 0 too, so both end
  // as null.
  const minutes = moment ? Math.trunc((moment.getTime() - now.getTime()) / minuteMs) : 0;
  if (minutes < 1) {
    return null;
  }
  if (minutes < 60) {
    return StakingMessages.stakingAboutMinutes(minutes);
  }
  // Rounding comes before the choice of unit: 2,850 minutes are 47.5 hours, which round to 48 and
  // so already read as 2 days.
  const hours = Math.round(minutes / 60);
  return hours < 48
    ? StakingMessages.stakingAboutHours(hours)
    : StakingMessages.stakingAboutDays(Math.round(hours / 24));
}

export function stakingStatusLabel(status: StakeStatus): string {
  return StakingMessages.statuses[status];
}
