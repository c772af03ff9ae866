import { websiteHost } from '#/config/deployment';
import { Env } from '#/config/env';
import { openLink } from '#/core/sharing/open_link';
import { AppLogger } from '#/core/utils/logger';

export type LegalPage = 'privacy' | 'terms' | 'eula';

/** Opens one of the maker's pages in the browser. False when it doesn't open, or there is no website yet. */
export async function openLegalPage(page: LegalPage): Promise<boolean> {
  const host = Env.optional('WEBSITE_HOST', websiteHost);
  if (host.endsWith('.invalid')) {
    return false;
  }
  const url = `https://${host}/${page}`;
  return openLink(url, (error) => AppLogger.e(`Failed to open legal link: ${url}`, error));
}
