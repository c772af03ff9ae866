/*
 * Renders the home's navigation buttons from a fixed table and hands the location of the tapped
 * one to onOpen; going there is left to the caller.
 */
import type { Icon } from '#/design_system/icons/create_icon';
import { ArrowDownIcon, HistoryIcon, SettingsIcon } from '#/design_system/icons/icons';
import { HomeMessages } from '#/l10n/home_messages';
import styles from './home_links.module.css';

/**
 * Buttons are rendered in this order. The location is also the React key, so no two entries may
 * share one.
 */
const links: readonly (readonly [location: string, label: string, icon: Icon, viewKey: string])[] = [
  ['/receive', HomeMessages.receive, ArrowDownIcon, 'home_receive'],
  ['/history', HomeMessages.activity, HistoryIcon, 'home_history'],
  ['/settings', HomeMessages.settings, SettingsIcon, 'home_settings'],
];

/** The ways from the wallet to its other pages. */
export function HomeLinks({ onOpen }: { onOpen: (location: string) => void }) {
  return (
    <nav className={styles.links}>
      {links.map(([location, label, LinkIcon, viewKey]) => (
        <button
          key={location}
          type="button"
          className={styles.link}
          data-key={viewKey}
          onClick={() => onOpen(location)}
        >
          <span className={styles.icon}>
            <LinkIcon size={22} />
          </span>
          {label}
        </button>
      ))}
    </nav>
  );
}
