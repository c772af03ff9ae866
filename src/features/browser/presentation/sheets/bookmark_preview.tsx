/*
 * Draws a bookmark as a row: its icon, its name, then a spinner or the description, and the host
 * where the name does not say it already. It keeps no state and shows what it is given.
 */
import type { BrowserBookmark } from '#/core/browser/browser_bookmark';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { BrowserBookmarkIcon } from '../parts/browser_bookmark_icon';
import styles from './bookmark_preview.module.css';

interface BookmarkPreviewProps {
  readonly bookmark: BrowserBookmark;
  /** Its page is still being read. */
  readonly isLoading: boolean;
}

export function BookmarkPreview({ bookmark, isLoading }: BookmarkPreviewProps) {
  // A bookmark named "Example.com" on the host "example.com" gets no host line, as the lowercased
  // name equals it. Only the name is lowercased, so the two match only when the host comes in
  // lower case.
  const { name, description, host } = bookmark;
  // The spinner takes the place of a description that is already there, and an empty description
  // leaves no paragraph behind.
  return (
    <AccentSurface variant="row" padding={12} viewKey="browser_bookmark_preview">
      <div className={styles.preview}>
        <BrowserBookmarkIcon bookmark={bookmark} />
        <div className={styles.texts}>
          <p className={styles.name} dir="auto">
            {name}
          </p>
          {isLoading ? (
            <span data-key="browser_bookmark_preview_loading">
              <ProgressCircle size={14} thickness={2} />
            </span>
          ) : (
            description && (
              <p className={styles.description} dir="auto">
                {description}
              </p>
            )
          )}
          {name.toLowerCase() !== host && (
            <p className={styles.host} data-key="browser_bookmark_preview_host">
              <bdi>{host}</bdi>
            </p>
          )}
        </div>
      </div>
    </AccentSurface>
  );
}
