import type { CoinType } from '#/core/coins/coin_type';
import type { App } from './app';

/** To the home page of the wallet that the chain had from the start. Answers the address there. */
export async function openWallet(app: App, { displayName, name }: CoinType): Promise<string> {
  await app.key('floating_tab_1').tap();
  const wallet = app.page.locator(`[data-key^="wallet_row_${name}_"]`);
  // That of the open wallet's chain is unfolded.
  if ((await app.key(`chain_row_${name}`).getAttribute('aria-expanded')) !== 'true') {
    await app.key(`chain_row_${name}`).tap();
  }
  await wallet.filter({ hasText: `${displayName} Wallet` }).tap();
  return app.addressOf(displayName);
}
