/*
 * Draws a notice card with one button that starts a shield. It keeps no state: the handler alone
 * decides whether the button can be tapped or shows as busy, so the two cannot contradict each
 * other.
 */
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { ShieldIcon } from '#/design_system/icons/icons';
import { NoticeCard } from '#/design_system/surfaces/notice_card';
import { PoolMessages } from '#/l10n/pool_messages';

interface ShieldReceiptViewProps {
  /** Left out while a shield runs. */
  readonly onShield?: () => void;
}

export function ShieldReceiptView({ onShield }: ShieldReceiptViewProps) {
  return (
    <NoticeCard
      icon={ShieldIcon}
      title={PoolMessages.shieldCardTitle}
      body={PoolMessages.shieldReceiptBody}
      note={PoolMessages.shieldCardNote}
      viewKey="tx_detail_shield_card"
    >
      <ZareriCtaButton
        label={PoolMessages.shieldTransparentFunds}
        leadingSvg={<ShieldIcon size={22} />}
        busy={!onShield}
        onPressed={onShield}
        viewKey="tx_detail_shield"
      />
    </NoticeCard>
  );
}
