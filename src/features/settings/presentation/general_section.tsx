/*
 * Draws the general group of the settings: address book, nodes, aliases, connected sites and the
 * haptics switch. The coin and the actions passed in decide which rows appear, and a tap goes
 * straight to the matching action. The switch alone works on a stored setting, which it reads and
 * writes itself.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { FeatureFlags } from '#/config/feature_flags';
import type { CoinType } from '#/core/coins/coin_type';
import { hapticsControllerToken } from '#/core/feedback/haptics_controller';
import { settings } from '#/core/preferences/settings';
import { AtIcon, ContactsIcon, LinkIcon, NodeIcon, VibrationIcon } from '#/design_system/icons/icons';
import { SettingsRow } from '#/design_system/surfaces/settings_row';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { SettingsMessages } from '#/l10n/settings_messages';
import { sl } from '#/toolkit/locator';
import { SettingSwitch } from './setting_switch';
import type { SettingsActions } from './settings_actions';

interface GeneralSectionProps {
  /**
   * Picks the rows that depend on the chain, through the chain's capabilities and the browser's
   * feature flag.
   */
  readonly coin: CoinType;
  readonly actions: SettingsActions;
}

export function GeneralSection({ coin, actions }: GeneralSectionProps) {
  // Aliases need only the chain's capability, since their action is a required one. Connected
  // sites need both the optional action and the flag for the coin, so either of them can take the
  // row away. Haptics are written through their controller instead of straight to the preferences,
  // which is why the switch gets a write of its own.
  return (
    <SettingsSection title={SettingsMessages.general}>
      <SettingsRow
        icon={ContactsIcon}
        iconBackground={tileColors.blue}
        title={SettingsMessages.addressBook}
        viewKey="settings_contacts"
        onTap={actions.openContacts}
      />
      <SettingsRow
        icon={NodeIcon}
        iconBackground={tileColors.green}
        title={SettingsMessages.nodes}
        viewKey="settings_nodes"
        onTap={actions.openNodes}
      />
      {chainCapabilities[coin.name].aliases && (
        <SettingsRow
          icon={AtIcon}
          iconBackground={tileColors.teal}
          title={SettingsMessages.aliases}
          viewKey="settings_aliases"
          onTap={actions.openAliases}
        />
      )}
      {actions.openConnectedSites && FeatureFlags.dAppBrowserFor(coin) && (
        <SettingsRow
          icon={LinkIcon}
          iconBackground={tileColors.violet}
          title={SettingsMessages.connectedSites}
          subtitle={SettingsMessages.connectedSitesBody}
          viewKey="settings_connected_sites"
          onTap={actions.openConnectedSites}
        />
      )}
      <SettingSwitch
        setting={settings.haptics}
        write={(isOn) => sl.get(hapticsControllerToken).setEnabled(isOn)}
        icon={VibrationIcon}
        iconBackground={tileColors.grey}
        title={SettingsMessages.haptics}
        viewKey="settings_haptics"
      />
    </SettingsSection>
  );
}
