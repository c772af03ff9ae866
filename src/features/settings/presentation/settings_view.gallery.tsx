import { chainCapabilities } from '#/config/chain_capabilities';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { SettingsView } from './settings_view';

const nothing = () => {};

export default function Settings({ coin }: GalleryPageProps) {
  return (
    <SettingsView
      onBack={nothing}
      onRecoveryPhrase={nothing}
      onAddressBook={nothing}
      onAliases={chainCapabilities[coin.name].aliases ? nothing : undefined}
    />
  );
}
