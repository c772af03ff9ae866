import type { Page } from 'playwright-core';

interface DevToolsSession {
  send(method: string, values?: object): Promise<unknown>;
}

interface PageInternals {
  readonly _connection?: {
    toImpl?(page: Page): { delegate?: { _mainFrameSession?: { _client?: DevToolsSession } } };
  };
}

/**
 * Playwright's own DevTools session for a page. What it has switched on there no other session can switch off,
 * and it has no public name.
 */
export function playwrightSession(page: Page): DevToolsSession {
  const { _connection: connection } = page as Page & PageInternals;
  const session = connection?.toImpl?.(page)?.delegate?._mainFrameSession?._client;
  if (!session) {
    throw new Error('This version of playwright-core keeps its DevTools session elsewhere.');
  }
  return session;
}
