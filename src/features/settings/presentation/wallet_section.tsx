/*
 * Draws the rows that concern the open wallet: its seed, shared notes, filters, rescan and
 * deletion. The capabilities of the active coin decide which of the optional rows appear. Plain
 * rows hand their taps to the actions, while the two filters are switches bound directly to a
 * stored setting of that coin and pass through neither the state nor the actions.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { settings } from '#/core/preferences/settings';
import {
  BlockedIcon,
  DeleteIcon,
  FilterIcon,
  KeyIcon,
  NotesIcon,
  RefreshIcon,
} from '#/design_system/icons/icons';
import { SettingsRow } from '#/design_system/surfaces/settings_row';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { SettingsMessages } from '#/l10n/settings_messages';
import { SettingSwitch } from './setting_switch';
import type { SettingsActions } from './settings_actions';
import type { SettingsState } from './settings_state';

interface WalletSectionProps {
  /**
   * Only the active coin and the flag for shared notes are read from it.
   */
  readonly state: SettingsState;
  readonly actions: SettingsActions;
}

export function WalletSection({ state, actions }: WalletSectionProps) {
  // Looked up by the coin's name, so each coin needs an entry there. A coin with `dustFilter` but
  // no `contractTokens` gets the dust switch with the text on advertisements and no spam filter;
  // one with both gets the two switches, and the dust text speaks of lookalikes.
  const { contractTokens, dustFilter, sharedNotes } = chainCapabilities[state.activeCoin.name];
  // The seed, rescan and deletion depend on no capability and are there for every coin. Deletion
  // comes last and in the error colour, to set it apart from the rows that can be undone.
  return (
    <SettingsSection title={SettingsMessages.wallet}>
      <SettingsRow
        icon={KeyIcon}
        iconBackground={tileColors.amber}
        title={SettingsMessages.showSeed}
        subtitle={SettingsMessages.showSeedBody}
        viewKey="settings_view_seed"
        onTap={actions.openSeed}
      />
      {sharedNotes && (
        <SettingsRow
          icon={NotesIcon}
          iconBackground={tileColors.teal}
          title={SettingsMessages.sharedNotes}
          subtitle={state.sharedNotesEnabled ? SettingsMessages.on : SettingsMessages.off}
          viewKey="settings_shared_notes"
          onTap={actions.openSharedNotes}
        />
      )}
      {contractTokens && (
        <SettingSwitch
          setting={settings.hidesUnknownTokens.of(state.activeCoin)}
          icon={BlockedIcon}
          iconBackground={tileColors.violet}
          title={SettingsMessages.spamFilter}
          description={SettingsMessages.spamFilterBody}
          viewKey="settings_token_spam_filter"
        />
      )}
      {dustFilter && (
        <SettingSwitch
          setting={settings.hidesDust.of(state.activeCoin)}
          icon={FilterIcon}
          iconBackground={tileColors.green}
          title={SettingsMessages.hideDust}
          // Who can copy an address from the history can be made to copy a wrong one.
          description={SettingsMessages.hideDustBody[contractTokens ? 'lookalikes' : 'advertisements']}
          viewKey="settings_hide_dust"
        />
      )}
      <SettingsRow
        icon={RefreshIcon}
        iconBackground={tileColors.blue}
        title={SettingsMessages.rescan}
        subtitle={SettingsMessages.rescanBody}
        viewKey="settings_rescan"
        onTap={actions.rescan}
      />
      <SettingsRow
        icon={DeleteIcon}
        iconBackground={tileColors.red}
        iconColor="var(--error)"
        title={SettingsMessages.deleteWallet}
        titleColor="var(--error)"
        subtitle={SettingsMessages.deleteWalletBody}
        viewKey="settings_delete_wallet"
        onTap={actions.deleteWallet}
      />
    </SettingsSection>
  );
}
