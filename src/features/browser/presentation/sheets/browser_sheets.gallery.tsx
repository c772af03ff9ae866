/*
 * Lays out the browser's sheets as gallery samples, without a router behind them. Fixed bookmarks
 * and tabs are put together first, then a record gives each sample a name, and SheetSamples gets
 * the whole record. The callbacks do nothing, and the pending promise holds a sample in the state
 * it has to show.
 */
import type { ReactNode } from 'react';
import { curatedBookmarksFor } from '#/core/browser/curated_bookmarks';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { SheetSamples } from '#/design_system/gallery/sheet_samples';
import { BrowserMessages } from '#/l10n/browser_messages';
import { BookmarkMetadata } from '../../data/bookmark_metadata';
import { BrowserTab } from '../../domain/browser_tab';
import { BrowserTabsState } from '../../domain/browser_tabs_state';
import { ownBookmark } from '../../testing/sample_bookmarks';
import { PageDialog } from '../view/show_page_dialog';
import { BrowserBookmarkSheet } from './show_browser_bookmark_sheet';
import { BrowserCardActions } from './show_browser_card_actions';
import { BrowserGoTo } from './show_browser_go_to_sheet';
import { BrowserMenu } from './show_browser_menu_sheet';
import { BrowserTabs } from './show_browser_tabs_sheet';
import { PageList } from './show_page_list';

const press = () => {};
/**
 * Its executor neither resolves nor rejects, so what waits for it goes on waiting: one bookmark
 * sheet keeps loading, and the dialogs are not ended.
 */
const never = new Promise<never>(press);
const entry = { group: '', isSelected: false, isEnabled: true };
const dialog = { kind: 'alert', message: 'Thank you!', defaultText: '', ended: never } as const;

/** Whatever the browser's pages open above themselves. */
export default function BrowserSheets({ coin }: GalleryPageProps) {
  const { description, name, url } = ownBookmark;
  // When the list for a coin is empty, the default puts the own bookmark in the place of the
  // suggestion.
  const [suggestion = ownBookmark] = curatedBookmarksFor(coin);
  const tabs = [suggestion.url, url, 'http://localhost:3000/'].map((url) => BrowserTab.open(url));
  const second = tabs[1]?.copyWith({ title: name }) ?? null;
  // The active id is read from the same copy that goes into the list, so one row matches it. Since
  // with() returns a new array, the first one keeps the tab without the title.
  const state = new BrowserTabsState({
    tabs: second ? tabs.with(1, second) : tabs,
    activeId: second?.id ?? null,
  });
  const load = async () => new BookmarkMetadata({ name, description, iconUrl: null });
  // The options are spread after load, so that a sample can bring its own, as the one that is
  // still being read does.
  const bookmarkSheet = (title: string, options: object) => (
    <BrowserBookmarkSheet title={title} options={{ load, ...options }} />
  );
  // The list of a page shows an entry without a group, then a chosen, a right-to-left and a
  // disabled one under a single heading.
  const sheets: Readonly<Record<string, ReactNode>> = {
    'new bookmark': bookmarkSheet(BrowserMessages.addDApp, { initialUrl: url }),
    'being read': bookmarkSheet(BrowserMessages.addDApp, { initialUrl: url, load: () => never }),
    'known web app': bookmarkSheet(BrowserMessages.editDApp, { initial: suggestion }),
    address: <BrowserGoTo url={url} onGo={press} />,
    card: <BrowserCardActions name={name} onChoose={press} />,
    menu: <BrowserMenu title={name} onChoose={press} />,
    tabs: <BrowserTabs state={state} onSelect={press} onClose={press} onNew={press} />,
    'list of a page': (
      <PageList
        entries={[
          { ...entry, text: 'Everything' },
          { ...entry, text: name, group: 'By name', isSelected: true },
          { ...entry, text: 'بيت المال', group: 'By name' },
          { ...entry, text: 'Sold out', group: 'By name', isEnabled: false },
        ]}
        onChoose={press}
      />
    ),
    'a page speaks': <PageDialog site="shop.example" dialog={dialog} />,
    'a page asks again': (
      <PageDialog
        site={new URL(url).hostname}
        dialog={{ ...dialog, kind: 'prompt', message: description.repeat(9), defaultText: 'Me' }}
        onCloseTab={press}
      />
    ),
  };
  return <SheetSamples sheets={sheets} />;
}
