/*
 * Draws a settings row and lets one flag choose its colours, red for a destructive action and the
 * accent tint otherwise. The other properties go on to SettingsRow as they are, with the colours
 * spread last so that they win.
 */
import type { Icon } from '#/design_system/icons/create_icon';
import { SettingsRow } from '#/design_system/surfaces/settings_row';
import { tint } from '#/design_system/theme/tint';

interface DuressActionRowProps {
  readonly icon: Icon;
  readonly title: string;
  readonly subtitle?: string;
  readonly isDestructive?: boolean;
  readonly onTap: () => void;
  readonly viewKey: string;
}

const fill = tint(0x5c1e4a8c);
const red = '#e5484d';

export function DuressActionRow({ isDestructive = false, ...row }: DuressActionRowProps) {
  const colors = isDestructive
    ? { iconBackground: red, titleColor: 'var(--error)' }
    : { iconBackground: fill, iconColor: 'var(--accent-primary-light)' };
  return <SettingsRow {...row} {...colors} />;
}
