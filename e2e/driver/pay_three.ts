import { CoinType } from '#/core/coins/coin_type';
import type { WalletChain } from '../chains/wallet_chain';
import type { App } from './app';
import { orderThree } from './order_three';

/** Pays three coins from the open wallet, which has them, and comes back to its home. */
export async function payThree(app: App, { coin, payee }: WalletChain): Promise<void> {
  await orderThree(app, payee, coin === CoinType.zano ? coin.ticker : undefined);
  await app.key('send_confirm').tap();
  await app.text('Sent!').waitFor({ timeout: 20_000 });
  const done = app.key('send_success_done');
  // The announcement of what came may be put away right before, and then a tap in the same place doesn't count.
  while (await done.isVisible()) {
    await done.tap();
    await app.overflow(); // Waits until the page has come to rest.
  }
}
