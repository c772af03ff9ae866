import { Value } from '#/toolkit/value';
import type { BrowserTab } from './browser_tab';

interface TabsFields {
  /** In the order in which they were opened. */
  readonly tabs: readonly BrowserTab[];
  /** Of the tab on the screen. */
  readonly activeId: string | null;
}

export class BrowserTabsState extends Value<TabsFields> {
  static readonly empty = new BrowserTabsState({ tabs: [], activeId: null });

  get active(): BrowserTab | null {
    return this.tabs.find(({ id }) => id === this.activeId) ?? null;
  }

  get isEmpty(): boolean {
    return this.tabs.length === 0;
  }
}
