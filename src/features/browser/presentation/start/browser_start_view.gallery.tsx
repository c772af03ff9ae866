/*
 * Draws the start view twice for a coin, once with bookmarks and once without, and its callbacks
 * do nothing.
 */
import { curatedBookmarksFor } from '#/core/browser/curated_bookmarks';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { ownBookmark } from '../../testing/sample_bookmarks';
import { BrowserStartView } from './browser_start_view';

const press = () => {};

export default function BrowserStart({ coin }: GalleryPageProps) {
  // The own bookmark keeps the first list from being empty, so the lengths differ and can serve as
  // keys. As the count of tabs, 0 also hides the row for them.
  const lists = [[...curatedBookmarksFor(coin), ownBookmark], []];
  return lists.map((bookmarks) => (
    <div key={bookmarks.length} style={{ height: '100%' }}>
      <BrowserStartView
        coin={coin}
        bookmarks={bookmarks}
        openTabs={bookmarks.length}
        onOpen={() => false}
        onResume={press}
        onAdd={press}
        onHold={press}
        onLift={press}
        onArrange={press}
        onBack={press}
      />
    </div>
  ));
}
