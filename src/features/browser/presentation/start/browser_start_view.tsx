/*
 * Draws the browser's home: a field for an address, a row for the open tabs, and a grid of
 * bookmarks or a text that there are none. Only the typed address and its error live here; the
 * rest comes in as props and goes out through callbacks. The field and the cards share one way to
 * open an address, which asks the caller and turns the answer into an error or an emptied field.
 */
import { useState } from 'react';
import type { BrowserBookmark } from '#/core/browser/browser_bookmark';
import type { CoinType } from '#/core/coins/coin_type';
import { HeaderCircleButton } from '#/design_system/controls/header_circle_button';
import { ReorderableList } from '#/design_system/controls/reorderable_list';
import { twoColumnLayout } from '#/design_system/controls/two_column_layout';
import { AddIcon, ChevronRightIcon, GlobeIcon, LayersIcon, SearchIcon } from '#/design_system/icons/icons';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { BrowserMessages } from '#/l10n/browser_messages';
import { BrowserBookmarkCard } from '../parts/browser_bookmark_card';
import { BrowserTextField } from '../parts/browser_text_field';
import styles from './browser_start_view.module.css';

export interface BrowserStartViewProps {
  readonly coin: CoinType;
  readonly bookmarks: readonly BrowserBookmark[];
  /**
   * Zero hides the row that leads back to the tabs.
   */
  readonly openTabs: number;
  /** Somebody reaches for an address, or for a card. */
  readonly onReach?: () => void;
  /** Answers false for a text that is no address. */
  readonly onOpen: (address: string) => boolean;
  readonly onResume: () => void;
  readonly onAdd: () => void;
  /** A card was held. */
  readonly onHold: (bookmark: BrowserBookmark) => void;
  readonly onLift: () => void;
  /**
   * Takes the whole list of bookmarks, as ReorderableList hands it over, and not just the card
   * that was moved.
   */
  readonly onArrange: (bookmarks: readonly BrowserBookmark[]) => void;
  readonly onBack: () => void;
}

/** The browser's home: the web apps of the open wallet's chain, and a field for any other address. */
export function BrowserStartView(props: BrowserStartViewProps) {
  const { coin, bookmarks, openTabs, onReach, onResume, onAdd, onBack } = props;
  const [address, setAddress] = useState('');
  const [hasError, setHasError] = useState(false);
  const open = (text: string): void => {
    // A refused text stays in the field so that it can be corrected, and an accepted one clears
    // both text and error. Cards come through here too, so opening one also empties a half-typed
    // address.
    const isOpen = props.onOpen(text);
    setHasError(!isOpen);
    if (isOpen) {
      setAddress('');
    }
  };
  // Pointer and input events bubble, so these two handlers hear of a press anywhere on the page
  // and of each change in the field. The press comes before the click, which gives onReach a head
  // start on the opening. It is called many times, so it has to bear being repeated.
  return (
    <main className={styles.page} onPointerDown={onReach} onInput={onReach}>
      <div className={styles.header}>
        <PushScreenHeader
          title={BrowserMessages.title}
          subtitle={BrowserMessages.dAppsOf(coin.displayName)}
          onBack={onBack}
          trailing={
            <HeaderCircleButton
              semanticLabel={BrowserMessages.addDApp}
              viewKey="browser_add_bookmark"
              onTap={onAdd}
            >
              <AddIcon size={20} />
            </HeaderCircleButton>
          }
        />
      </div>
      <div className={styles.top}>
        <BrowserTextField
          value={address}
          hint={BrowserMessages.addressHint}
          kind="address"
          icon={SearchIcon}
          hasError={hasError}
          viewKey="browser_url_field"
          onChanged={(text) => {
            // The text is kept as typed and trimmed only on Enter: " example.org " is opened as
            // "example.org". Blank text does nothing then and shows no error.
            setAddress(text);
            setHasError(false);
          }}
          onSubmitted={() => address.trim() !== '' && open(address.trim())}
        />
        {openTabs > 0 && (
          <AccentSurface variant="row" padding="14px 16px" viewKey="browser_resume_tabs" onTap={onResume}>
            <span className={styles.resume}>
              <LayersIcon size={20} className={styles.layers} />
              <span>{BrowserMessages.xBrowserResumeTabs(openTabs)}</span>
              <ChevronRightIcon size={20} className={styles.chevron} />
            </span>
          </AccentSurface>
        )}
      </div>
      {bookmarks.length > 0 ? <Grid {...props} onOpen={open} /> : <Empty chain={coin.displayName} />}
    </main>
  );
}

interface GridProps extends Pick<BrowserStartViewProps, 'bookmarks' | 'onHold' | 'onLift' | 'onArrange'> {
  /**
   * The view spreads its own props first and sets this one after them. In the other order a card
   * would call the caller's onOpen directly, and neither the error nor the field would follow. No
   * answer is needed here, as the view has already dealt with it.
   */
  readonly onOpen: (address: string) => void;
}

function Grid({ bookmarks, onOpen, onHold, onLift, onArrange }: GridProps) {
  // The id as key lets a card keep its identity while its place changes. The aria-keyshortcuts
  // attribute only announces the keys to assistive technology; it does not make them work, and the
  // cell has no key handler.
  return (
    <ReorderableList
      items={bookmarks}
      keyOf={({ id }) => id}
      layout={twoColumnLayout}
      gap={12}
      onLift={onLift}
      onHold={onHold}
      onReorder={onArrange}
      renderItem={(bookmark) => (
        // biome-ignore lint/a11y/noStaticElementInteractions: the card inside takes the focus and the taps.
        <div
          className={styles.cell}
          data-drag-handle
          aria-keyshortcuts="Alt+ArrowUp Alt+ArrowDown Alt+Home Alt+End"
          onContextMenu={({ nativeEvent }) => {
            // For a mouse and for the keyboard's own key. A finger that holds the card opens it when it lets go.
            if ((nativeEvent as globalThis.PointerEvent).pointerType !== 'touch') {
              // Where the event carries no pointerType, the value is undefined, which is not
              // "touch" either, so the card counts as held. For a touch, the holding is left to
              // the onHold that the list itself is given.
              onHold(bookmark);
            }
          }}
        >
          <BrowserBookmarkCard bookmark={bookmark} onTap={() => onOpen(bookmark.url)} />
        </div>
      )}
    />
  );
}

/**
 * Takes the place of the grid, so ReorderableList is not drawn for an empty list.
 */
function Empty({ chain }: { chain: string }) {
  return (
    <div className={styles.empty}>
      <span className={styles.globe}>
        <GlobeIcon size={36} />
      </span>
      <h2 className={styles.emptyTitle}>{BrowserMessages.emptyTitle}</h2>
      <p className={styles.emptyBody}>{BrowserMessages.emptyBody(chain)}</p>
    </div>
  );
}
