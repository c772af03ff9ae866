/*
 * Shows a settings page inside the real scaffold: a header with a subtitle, a back button and an
 * action, above three sections. Between them the rows cover a value alone, a subtitle alone, both
 * together and neither, as well as texts too long for one line and a section without a title.
 * Nothing here keeps state.
 */
import { HeaderCircleButton } from '../controls/header_circle_button';
import { BroadcastIcon, DeleteIcon, GlobeIcon, HelpIcon, LockIcon, PinIcon } from '../icons/icons';
import { SettingsRow } from './settings_row';
import { SettingsSection } from './settings_section';
import { ZareriScaffold } from './zareri_scaffold';

/**
 * Stands in for every handler of the page, so taps lead nowhere.
 */
const open = () => {};
/**
 * The last two digits are the opacity: 33 is 51/255, or 20%, and 42 is 66/255, about 26%. The row
 * for deleting uses the same red without them for its icon and title.
 */
const [teal, blue, red] = ['#105f5542', '#156ed233', '#e5484d33'];

export default function Settings() {
  // `minmax(0, 1fr)` lets the only column become narrower than its content. With a plain `1fr` the
  // long node address could widen the column beyond the page.
  return (
    <ZareriScaffold
      title="Settings"
      subtitle="Everyday wallet"
      onBack={open}
      action={
        <HeaderCircleButton semanticLabel="Help" onTap={open}>
          <HelpIcon size={22} />
        </HeaderCircleButton>
      }
    >
      <div style={{ display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)', gap: 28, padding: 20 }}>
        <SettingsSection title="Security">
          <SettingsRow icon={LockIcon} iconBackground={teal} title="App lock" value="5 min" onTap={open} />
          <SettingsRow
            icon={PinIcon}
            iconBackground={blue}
            title="Change PIN"
            subtitle="Six digits that open the app"
            onTap={open}
          />
          <SettingsRow
            icon={DeleteIcon}
            iconBackground={red}
            iconColor="#e5484d"
            title="Delete wallet"
            titleColor="#e5484d"
            subtitle="Not backed up"
            subtitleColor="var(--warning)"
            onTap={open}
          />
        </SettingsSection>
        <SettingsSection title="A section whose title is longer than the phone is wide">
          <SettingsRow
            icon={BroadcastIcon}
            iconBackground={teal}
            title="A title that needs more than a single line"
            subtitle="https://a-node-with-a-very-long-name.example:18081"
            value="Chosen automatically"
            onTap={open}
          />
        </SettingsSection>
        <SettingsSection>
          <SettingsRow icon={GlobeIcon} iconBackground={blue} title="Website" onTap={open} />
        </SettingsSection>
      </div>
    </ZareriScaffold>
  );
}
