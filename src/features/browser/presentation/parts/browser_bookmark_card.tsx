/*
 * Draws one bookmark as a card that can be tapped, with its icon, its name and a line below. It
 * keeps no state and leaves the tap to its parent.
 */
import type { BrowserBookmark } from '#/core/browser/browser_bookmark';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import styles from './browser_bookmark_card.module.css';
import { BrowserBookmarkIcon } from './browser_bookmark_icon';

interface BrowserBookmarkCardProps {
  readonly bookmark: BrowserBookmark;
  readonly onTap: () => void;
}

export function BrowserBookmarkCard({ bookmark, onTap }: BrowserBookmarkCardProps) {
  const { id, name, description, host } = bookmark;
  // An empty description counts as none, so the host takes its line. Both texts find their own
  // direction.
  return (
    <div className={styles.card}>
      <AccentSurface variant="card" padding={12} viewKey={`browser_bookmark_${id}`} onTap={onTap}>
        <span className={styles.content}>
          <BrowserBookmarkIcon bookmark={bookmark} />
          <span className={styles.name} dir="auto">
            {name}
          </span>
          <span className={styles.description} dir="auto">
            {description || host}
          </span>
        </span>
      </AccentSurface>
    </div>
  );
}
