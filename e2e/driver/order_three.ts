import type { App } from './app';
import { enterPayee } from './enter_payee';

/** Fills in a payment of three coins, or of another asset, and asks for its review. */
export async function orderThree(app: App, payee: string, ticker?: string): Promise<void> {
  await app.key('home_send').tap();
  await enterPayee(app, payee);
  if (ticker) {
    await app.key('send_asset').tap();
    await app.page.locator('[data-key^="send_asset_"]').filter({ hasText: ticker }).tap();
  }
  await app.key('keypad_3').tap();
  await app.key('send_review').tap({ timeout: 60_000 }); // What is locked is free after some blocks.
}
