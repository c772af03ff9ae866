import { CoinType } from '#/core/coins/coin_type';
import type { App, PhoneOptions } from '../e2e/driver/app';
import { withApp } from './with_app';

const pin = '135790';

/** On the home of a new wallet, which is one of Zano unless told otherwise. */
export function withNewWallet(
  measure: (app: App) => Promise<number>,
  phone?: PhoneOptions,
  { displayName, name } = CoinType.zano,
): Promise<number> {
  return withApp(async (app) => {
    await app.start();
    await app.key(`chain_row_${name}`).tap();
    await app.key('wallets_create').tap();
    await app.choosePin(pin);
    await app
      .key('home_sync_chip')
      .filter({ hasText: new RegExp(`Synced|${displayName}`) })
      .waitFor();
    return measure(app);
  }, phone);
}
