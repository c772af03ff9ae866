import type { WebDialog, WebDialogAnswer, WebList } from '#/platform/web_views/web_views';
import { token } from '#/toolkit/locator';
import { Prompts } from '#/toolkit/prompts';

/** Shows what pages ask, above the page that asks it. */
export interface PagePrompter {
  showDialog(tabId: string, dialog: WebDialog): Promise<WebDialogAnswer>;
  showList(tabId: string, list: WebList): Promise<number | null>;
  /** Whether what people have sent may be sent once more. */
  askToRepeat(tabId: string): Promise<boolean>;
  openExternally(tabId: string, url: string): void;
  /** `isAwaited`: people have asked for the address themselves. Else they hear of it only after a touch on the page. */
  tellNotOpened(tabId: string, isAwaited: boolean): void;
  tellFilesTooLarge(tabId: string): void;
}

/**
 * Leads what pages ask to the screen that shows them. Pages live on when nobody looks at them; then they are told "no",
 * and open nothing.
 */
export class PagePrompts extends Prompts<PagePrompter> {}

export const pagePromptsToken = token<PagePrompts>('PagePrompts');
