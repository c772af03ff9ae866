/*
 * Offers to shield the transparent funds now or later. The card only shows what it is given and
 * reports the taps; what "later" means is up to the caller. While a shield or migration step runs,
 * neither button has a handler, so no second step can start from here.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { amountText } from '#/core/money/amount_text';
import { GlassButton } from '#/design_system/controls/glass_button';
import { ShieldIcon } from '#/design_system/icons/icons';
import { SideBySide } from '#/design_system/layout/side_by_side';
import { NoticeCard } from '#/design_system/surfaces/notice_card';
import { Spoken } from '#/design_system/views/spoken';
import { PoolMessages } from '#/l10n/pool_messages';
import { ViewMessages } from '#/l10n/view_messages';
import { amountMask } from '../amount_mask';

interface ShieldFundsCardProps {
  readonly coin: CoinType;
  /**
   * In the coin's smallest unit, as a bigint, so nothing is lost to rounding.
   */
  readonly amount: bigint;
  /**
   * The mask takes the amount's place within the sentence; the rest of the text stays.
   */
  readonly hideAmounts: boolean;
  /** A shield or migration step runs. */
  readonly busy: boolean;
  readonly onShield: () => void;
  readonly onLater: () => void;
}

/** Offers to make transparent funds private. */
export function ShieldFundsCard({
  coin,
  amount,
  hideAmounts,
  busy,
  onShield,
  onLater,
}: ShieldFundsCardProps) {
  // `Spoken` stays mounted with an empty text while nothing runs, so that only its text changes
  // when a step begins.
  return (
    <NoticeCard
      icon={ShieldIcon}
      title={PoolMessages.shieldCardTitle}
      body={PoolMessages.shieldCardBody(hideAmounts ? amountMask : amountText(amount, coin))}
      note={PoolMessages.shieldCardNote}
      viewKey="home_shield_card"
    >
      <SideBySide>
        <GlassButton
          label={PoolMessages.shieldLater}
          variant="secondary"
          onPressed={busy ? undefined : onLater}
          viewKey="home_shield_later"
        />
        <GlassButton
          label={PoolMessages.shieldNow}
          busy={busy}
          onPressed={busy ? undefined : onShield}
          viewKey="home_shield_now"
        />
      </SideBySide>
      <Spoken text={busy ? ViewMessages.loading : ''} />
    </NoticeCard>
  );
}
