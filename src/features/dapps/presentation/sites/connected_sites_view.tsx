/*
 * Draws the list of connected sites from its props alone and reports a tap on a disconnect button
 * through `onDisconnect`. The `sites` prop decides between three states: nothing below the title
 * while it is null, a placeholder when it is empty, and otherwise one `SiteRow` for each grant.
 * The view removes no row itself; a row goes when the parent passes a new list.
 */
import { shortenAddress } from '#/core/address/shorten_address';
import type { CoinType } from '#/core/coins/coin_type';
import { guardTaps } from '#/design_system/controls/guard_taps';
import { IconButton } from '#/design_system/controls/icon_button';
import { GlobeIcon, LinkOffIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { Placeholder } from '#/design_system/views/placeholder';
import { DappMessages } from '#/l10n/dapp_messages';
import styles from './connected_sites_view.module.css';
import type { SiteGrant } from './site_grants_of';

interface ConnectedSitesViewProps {
  /**
   * Used only for the coin's name in the text of the empty page.
   */
  readonly coin: CoinType;
  /** Null while they are being looked up. */
  readonly sites: readonly SiteGrant[] | null;
  /**
   * Gets the whole grant, since an origin alone does not tell which address is meant.
   */
  readonly onDisconnect: (site: SiteGrant) => void;
  readonly onBack?: () => void;
}

export function ConnectedSitesView({ coin, sites, onDisconnect, onBack }: ConnectedSitesViewProps) {
  // The origin and the address make the key together, because one origin can hold grants for
  // several addresses. Both conditions test for null first, so neither the placeholder nor the
  // list flashes up during the lookup.
  return (
    <ZareriScaffold title={DappMessages.sites} onBack={onBack}>
      {sites?.length === 0 && (
        <Placeholder
          icon={GlobeIcon}
          title={DappMessages.noSites}
          message={DappMessages.noSitesBody(coin.displayName)}
        >
          {null}
        </Placeholder>
      )}
      {sites && sites.length > 0 && (
        <div ref={guardTaps} className={styles.sites}>
          <SettingsSection>
            {sites.map((site) => (
              <SiteRow key={`${site.origin} ${site.address}`} site={site} onDisconnect={onDisconnect} />
            ))}
          </SettingsSection>
        </div>
      )}
    </ZareriScaffold>
  );
}

interface SiteRowProps {
  readonly site: SiteGrant;
  readonly onDisconnect: (site: SiteGrant) => void;
}

function SiteRow({ site, onDisconnect }: SiteRowProps) {
  const { address, host, origin, permissions } = site;
  // The shortened address leads, then the permissions in their given order. The texts serve as
  // React keys below, so they have to differ within a row.
  const facts = [shortenAddress(address), ...permissions];
  // The key for finding the row has the address in full, as the shortened one could fit two rows.
  // The host is part of the button's label, so that a screen reader tells the buttons of several
  // rows apart.
  return (
    <div className={styles.row} data-key={`connected_site_${origin}_${address}`}>
      <span className={styles.tile} style={{ background: tileColors.violet }}>
        <GlobeIcon size={20} />
      </span>
      <span className={styles.names}>
        <span className={styles.host}>{host}</span>
        <span className={styles.facts}>
          {facts.map((fact) => (
            <span key={fact} className={styles.fact}>
              {fact}
            </span>
          ))}
        </span>
      </span>
      <IconButton
        icon={LinkOffIcon}
        label={`${DappMessages.disconnect}: ${host}`}
        className={styles.disconnect}
        onPressed={() => onDisconnect(site)}
      />
    </div>
  );
}
