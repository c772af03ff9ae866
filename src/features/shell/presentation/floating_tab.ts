/*
 * Joins each of the shell's branches to the icon and the label of its tab. `FloatingTab` is a type
 * and a table of that type under one name, so a single import gives the bar's users both.
 */
import type { Icon } from '#/design_system/icons/create_icon';
import { GlobeIcon, HomeIcon, WalletIcon } from '#/design_system/icons/first_icons';
import { ShellMessages } from '#/l10n/shell_messages';
import { Branch } from '../domain/shell_access';

export interface FloatingTab {
  /** The number of its page in the shell. */
  readonly branch: number;
  readonly icon: Icon;
  readonly label: string;
}

export const FloatingTab = {
  home: { branch: Branch.home, icon: HomeIcon, label: ShellMessages.home },
  network: { branch: Branch.network, icon: WalletIcon, label: ShellMessages.network },
  browser: { branch: Branch.browser, icon: GlobeIcon, label: ShellMessages.browser },
} as const satisfies Record<string, FloatingTab>;
