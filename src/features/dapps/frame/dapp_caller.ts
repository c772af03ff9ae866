import type { ScreenSession } from '#/core/session/screen_session';
import type { PageDocument } from '#/platform/web_views/web_views';
import type { DappTab } from './dapp_tab';

/** Who asks: one document of one site, in one tab. */
export interface DappCaller {
  readonly tab: DappTab;
  readonly origin: string;
  readonly document: PageDocument;
  /** The page has gone, and nobody hears the answer. */
  readonly hasLeft: () => boolean;
}

/** Who asks the open wallet. */
export interface WalletCaller extends DappCaller {
  /** The wallet that was open when the page asked. */
  readonly session: ScreenSession;
}

/** Null for a document that is no site's: nobody could say later who was let in. */
export function dappCallerOf(tab: DappTab, document: PageDocument): DappCaller | null {
  const { origin } = document;
  if (origin === null || !/^https?:/.test(origin)) {
    return null;
  }
  let hasLeft = false;
  void document.ended.then(() => {
    hasLeft = true;
  });
  return { tab, origin, document, hasLeft: () => hasLeft };
}
