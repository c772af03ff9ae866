import type { App, PhoneOptions } from '../e2e/driver/app';
import { withApp } from './with_app';

const pin = '135790';

/** On the home of a new Zano wallet. */
export function withNewWallet(measure: (app: App) => Promise<number>, phone?: PhoneOptions): Promise<number> {
  return withApp(async (app) => {
    await app.start();
    await app.key('chain_row_zano').tap();
    await app.key('wallets_create').tap();
    await app.choosePin(pin);
    await app
      .key('home_sync_chip')
      .filter({ hasText: /Synced|Zano/ })
      .waitFor();
    return measure(app);
  }, phone);
}
