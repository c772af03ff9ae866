/*
 * An inline SVG of three paths, which a screen reader meets as one labelled image.
 */
import { OfflineMessages } from '#/l10n/offline_messages';
import styles from './no_wifi_tile.module.css';

/**
 * Drawn twice along the same line: the gap first, over the waves, then the slash on top of it.
 */
const slash = 'M3.5 3.5l17 17';

/** The picture of the offline view: the waves of a transmitter, struck through. */
export function NoWifiTile() {
  return (
    <div className={styles.tile} role="img" aria-label={OfflineMessages.noSignal}>
      <svg width="60" height="60" viewBox="0 0 24 24" fill="none" strokeLinecap="round" aria-hidden="true">
        <path
          className={styles.waves}
          d="M2.5 9.2a14 14 0 0 1 19 0M5.8 12.9a9.2 9.2 0 0 1 12.4 0M9.1 16.5a4.5 4.5 0 0 1 5.8 0M12 19.8h.01"
        />
        <path className={styles.gap} d={slash} />
        <path className={styles.slash} d={slash} />
      </svg>
    </div>
  );
}
