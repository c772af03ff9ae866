/*
 * Shows in one tip whether duress mode is on, with icon, tone, title and text chosen by the state.
 */
import { ShieldCheckIcon, ShieldIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { DuressMessages } from '#/l10n/duress_messages';
import type { DuressStatus } from '../../domain/duress_status';
import { DuressTip } from '../parts/duress_tip';

export function StatusCard({ status }: { status: DuressStatus }) {
  // 'none' and 'off' share the warning tone and the title; the body text tells them apart.
  const { state, decoys } = status;
  const isOn = state === 'on';
  return (
    <SettingsSection>
      <DuressTip
        icon={isOn ? ShieldCheckIcon : ShieldIcon}
        tone={isOn ? 'on' : 'warning'}
        title={isOn ? DuressMessages.on : DuressMessages.off}
        body={bodies[state](decoys.length)}
        viewKey="duress_status"
      />
    </SettingsSection>
  );
}

/**
 * Has an entry for each state, so the lookup needs no fallback. Each is called with the number of
 * decoys: two decoys and 'on' become duressDoneBody(2).
 */
const bodies = {
  // Ignores the number, since this state stands for having no decoys.
  none: () => DuressMessages.noDecoysHere,
  off: DuressMessages.duressStatusOffBody,
  on: DuressMessages.duressDoneBody,
};
