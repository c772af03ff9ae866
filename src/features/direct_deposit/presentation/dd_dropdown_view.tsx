/*
 * Draws the panel from the state it is given and reports presses through two callbacks. The phase
 * decides what is below the heading: a button to turn it on, a line of waiting text, or a coin
 * picker with the card of the chosen address. The chosen coin is the one thing remembered here;
 * all else comes from the state.
 */
import { useState } from 'react';
import { AssetDropdownPicker } from '#/design_system/assets/asset_dropdown_picker';
import { GlassButton } from '#/design_system/controls/glass_button';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { CloudOffIcon } from '#/design_system/icons/icons';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { DirectDepositMessages } from '#/l10n/direct_deposit_messages';
import styles from './dd_dropdown_view.module.css';
import { DepositCard } from './deposit_card';
import type { DirectDepositState } from './direct_deposit_state';

interface DdDropdownViewProps {
  readonly state: DirectDepositState;
  readonly onEnable: () => void;
  readonly onTurnOff: () => void;
}

/** Turns direct deposit on and off, and shows one of its addresses. */
export function DdDropdownView(props: DdDropdownViewProps) {
  return (
    <AccentSurface variant="card" padding={16} viewKey="dd_panel">
      <div className={styles.panel}>
        <header className={styles.header}>
          <h2 className={styles.title}>{DirectDepositMessages.title}</h2>
          <span className={styles.pill}>{DirectDepositMessages.autoSwap}</span>
        </header>
        <p className={styles.description}>{DirectDepositMessages.description}</p>
        <Body {...props} />
      </div>
    </AccentSurface>
  );
}

function Body({ state, onEnable, onTurnOff }: DdDropdownViewProps) {
  const { account, errorMessage, phase, serviceDown } = state;
  // Kept as a code and not as an address, so a refreshed account shows its new address for the
  // same coin. The hook has to stand before the early returns, since React needs the same hooks in
  // each render.
  const [selectedCode, setSelectedCode] = useState<string | null>(null);
  // While the service is down the button gets no handler, so a press doesn't reach onEnable. An
  // error message can show together with the offline note.
  if (phase === 'disabled') {
    const { enable } = DirectDepositMessages;
    return (
      <>
        {serviceDown && (
          <p className={styles.offline} data-key="dd_offline">
            <CloudOffIcon size={20} />
            <span>{DirectDepositMessages.offline}</span>
          </p>
        )}
        {serviceDown ? (
          <GlassButton label={enable} variant="secondary" expand viewKey="dd_enable" />
        ) : (
          <ZareriCtaButton label={enable} onPressed={onEnable} viewKey="dd_enable" />
        )}
        {errorMessage !== null && (
          <p className={styles.error} role="alert" data-key="dd_error">
            {errorMessage}
          </p>
        )}
      </>
    );
  }
  const addresses = phase === 'enabled' ? (account?.addresses ?? []) : [];
  // Without a choice, or when the chosen coin is gone from the account, the first address shows.
  const shown = addresses.find(({ asset }) => asset.code === selectedCode) ?? addresses[0];
  // Also reached when it is enabled but the account has no addresses; the text is then the one for
  // checking.
  if (!shown) {
    const { checking, settingUp } = DirectDepositMessages;
    return <p className={styles.waiting}>{phase === 'enabling' ? settingUp : checking}</p>;
  }
  // The picker works with assets, so the chosen asset's id is turned back into a deposit code. The
  // key on the card makes React build a new one for another coin, so "copied" doesn't carry over
  // from the last address.
  return (
    <>
      <AssetDropdownPicker
        assets={addresses.map(({ asset }) => asset.asset)}
        selected={shown.asset.asset}
        viewKey="dd_dropdown_button"
        itemKey={({ ticker }) => `dd_menu_item_${ticker}`}
        onChanged={({ id }) =>
          setSelectedCode(addresses.find(({ asset }) => asset.asset.id === id)?.asset.code ?? null)
        }
      />
      <DepositCard key={shown.asset.code} deposit={shown} />
      <button type="button" className={styles.turnOff} data-key="dd_turn_off" onClick={onTurnOff}>
        {DirectDepositMessages.turnOff}
      </button>
    </>
  );
}
