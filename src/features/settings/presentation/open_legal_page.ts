import { websiteHost } from '#/config/deployment';
import { Env } from '#/config/env';
import { AppLogger } from '#/core/utils/logger';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';

export type LegalPage = 'privacy' | 'terms' | 'eula';

/** Opens one of the maker's pages in the browser. False when it doesn't open, or there is no website yet. */
export async function openLegalPage(page: LegalPage): Promise<boolean> {
  const host = Env.optional('WEBSITE_HOST', websiteHost);
  if (host.endsWith('.invalid')) {
    return false;
  }
  const url = `https://${host}/${page}`;
  try {
    return await sl.get(deviceToken).links.open(url);
  } catch (error) {
    AppLogger.e(`Failed to open legal link: ${url}`, error);
    return false;
  }
}
