import type { App, PhoneOptions } from '../e2e/driver/app';
import { PracticeSite } from '../practice/sites/practice_site';
import { withNewWallet } from './with_new_wallet';

/** In the browser of a new wallet, beside a site to visit. */
export async function withBrowser(
  measure: (app: App, site: PracticeSite) => Promise<number>,
  phone?: PhoneOptions,
): Promise<number> {
  const site = new PracticeSite();
  await site.start();
  try {
    return await withNewWallet(async (app) => {
      await app.key('floating_tab_2').tap();
      await app.key('browser_url_field').waitFor();
      return measure(app, site);
    }, phone);
  } finally {
    await site.stop();
  }
}
