import type { WebDialog, WebDialogAnswer, WebList } from '#/platform/web_views/web_views';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';

/** Shows what pages ask, above the page that asks it. */
export interface PagePrompter {
  showDialog(tabId: string, dialog: WebDialog): Promise<WebDialogAnswer>;
  showList(tabId: string, list: WebList): Promise<number | null>;
  openExternally(tabId: string, url: string): void;
}

/**
 * Leads what pages ask to the screen that shows them. Pages live on when nobody looks at them; then they are told "no",
 * and open nothing.
 */
export class PagePrompts {
  #prompter: PagePrompter | null = null;

  get prompter(): PagePrompter | null {
    return this.#prompter;
  }

  /** Answers what takes this prompter back. A later one stays: two screens overlap for a moment. */
  install(prompter: PagePrompter): Cancel {
    this.#prompter = prompter;
    return () => {
      if (this.#prompter === prompter) {
        this.#prompter = null;
      }
    };
  }
}

export const pagePromptsToken = token<PagePrompts>('PagePrompts');
