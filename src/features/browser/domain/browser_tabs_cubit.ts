import { BrowserUrl } from '#/core/browser/browser_url';
import type { ProfileBound } from '#/core/profile_bound/profile_bound';
import { boundServiceToken } from '#/core/profile_bound/profile_manifest';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { AppLogger } from '#/core/utils/logger';
import type { WebViewState } from '#/platform/web_views/web_views';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { BrowserTab } from './browser_tab';
import { BrowserTabsState } from './browser_tabs_state';

const mostTabs = 8;

/** The open tabs. They belong to the open wallet and end with it, so no page ever meets two. */
export class BrowserTabsCubit extends Cubit<BrowserTabsState> implements ProfileBound {
  readonly #session: WalletSessionManager;
  readonly #stopListening: Cancel;
  #walletId: string | null;

  constructor(session: WalletSessionManager) {
    super(BrowserTabsState.empty);
    this.#session = session;
    this.#walletId = session.walletId;
    this.#stopListening = session.addListener(() => {
      if (session.walletId !== this.#walletId) {
        this.#walletId = session.walletId;
        this.closeAll();
      }
    });
  }

  /**
   * Answers the id of the tab that has the address now, or null for a text that is none. `openerId` is the tab whose page
   * wants it: that leads no other tab away from what people do there.
   */
  open(text: string, openerId: string | null = null): string | null {
    const url = BrowserUrl.normalize(text)?.href;
    if (!url) {
      return null;
    }
    const { tabs } = this.state;
    // People trust what they have typed or saved, and what a page that they trust opens for them.
    const known = tabs.filter(({ initialUrl }) => initialUrl !== '');
    const began = openerId === null ? known.find((tab) => tab.initialUrl === url) : undefined;
    const same = known.find((tab) => tab.url === url) ?? began;
    if (same) {
      if (same.url !== url || same.failure) {
        // Its page may have led elsewhere, and people trust what they have typed or saved. Or it can be reached by now.
        same.keepAlive.load(url);
      }
      this.activate(same.id);
      return same.id;
    }
    const tab = BrowserTab.open(url, openerId);
    this.add(tab);
    return tab.id;
  }

  /**
   * Leads a tab to where people want to go from it. Its page may have opened a window in front of it meanwhile, which they
   * would take for that place, or have closed itself.
   */
  goTo(id: string, url: string): void {
    const tab = this.state.tabs.find((tab) => tab.id === id);
    if (tab) {
      this.activate(id);
      tab.keepAlive.load(url);
    } else {
      this.open(url);
    }
  }

  /** A new one, which shows at once. */
  add(tab: BrowserTab): void {
    const { openerId } = tab;
    const { tabs, activeId } = this.state;
    // A page waits for what comes of its open window, such as a payment.
    const isAwaiting = ({ id }: BrowserTab) => tabs.some((tab) => tab.openerId === id);
    const isOpened = ({ openerId }: BrowserTab) => openerId !== null;
    const hidden = tabs.filter((tab) => tab.id !== activeId);
    const others = hidden.filter((tab) => !isAwaiting(tab));
    // One window after the other, or from the other, pages would else push out what people have opened themselves.
    const oldest =
      (isOpened(tab) && others.find((other) => other.openerId === openerId)) ||
      others.find(isOpened) ||
      (isOpened(tab) && hidden.find(isOpened)) ||
      others[0] ||
      tabs[0];
    const closed = tabs.length >= mostTabs ? oldest : undefined;
    this.emit(
      new BrowserTabsState({ tabs: [...tabs.filter((other) => other !== closed), tab], activeId: tab.id }),
    );
    if (closed) {
      release(closed);
    }
  }

  activate(id: string): void {
    if (this.state.tabs.some((tab) => tab.id === id)) {
      this.emit(this.state.copyWith({ activeId: id }));
    }
  }

  update(id: string, change: Partial<WebViewState>): void {
    const tabs = this.state.tabs.map((tab) => (tab.id === id ? tab.copyWith(change) : tab));
    this.emit(this.state.copyWith({ tabs }));
  }

  /** From a tab that a page has opened people come back to that page, unless they have gone elsewhere. */
  returnToOpener({ id, openerId }: BrowserTab): void {
    if (id === this.state.activeId) {
      this.activate(openerId ?? '');
    }
    this.closeTab(id);
  }

  closeTab(id: string): void {
    const { tabs, activeId } = this.state;
    const index = tabs.findIndex((tab) => tab.id === id);
    const closed = tabs[index];
    if (!closed) {
      return;
    }
    const left = tabs.toSpliced(index, 1);
    const next = left[index] ?? left.at(-1) ?? null;
    this.emit(
      new BrowserTabsState({ tabs: left, activeId: id === activeId ? (next?.id ?? null) : activeId }),
    );
    release(closed);
  }

  closeAll(): void {
    const { tabs } = this.state;
    this.emit(BrowserTabsState.empty);
    for (const tab of tabs) {
      release(tab);
    }
  }

  async resetForProfile(): Promise<void> {
    this.#walletId = this.#session.walletId;
    this.closeAll();
  }

  override close(): void {
    this.#stopListening();
    super.close();
  }
}

export const browserTabsCubitToken = boundServiceToken<BrowserTabsCubit>('BrowserTabsCubit');

/** In the background: the tab is gone whatever becomes of its page. */
function release({ id, keepAlive }: BrowserTab): void {
  keepAlive
    .dispose()
    .catch((error) => AppLogger.w(`Browser: failed to dispose webview for tab ${id}: ${error}`));
}
