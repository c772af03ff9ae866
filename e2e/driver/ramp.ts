import type { startRamp } from '../../practice/ramp/start_ramp';
import type { App } from './app';
import { enterAmount } from './enter_amount';

/** From the home page to where the wallet's coins are bought or sold. */
export async function openRamp(app: App, mode: 'Buy' | 'Sell'): Promise<void> {
  await app.key('home_swap').tap();
  await app.key('swap_mode_tabs').getByText(mode).tap();
}

/** With so much to MoonPay's page. */
export async function continueWith(app: App, amount: string): Promise<void> {
  await enterAmount(app, amount);
  await app.key('ramp_continue').tap();
}

/** Chooses what is bought or sold, by the id of its asset. */
export async function pickAsset(app: App, assetId: string): Promise<void> {
  await app.key('ramp_asset_pill').tap();
  await app.key(`ramp_asset_${assetId}`).tap();
  await app.key(`ramp_asset_${assetId}`).waitFor({ state: 'detached' });
}

/** On MoonPay's page, which then shows the way back. */
export async function agreeToSale(app: App): Promise<void> {
  await app.webPage.tap('agree');
  await app.webPage.says('outcome').toBe('Now send the coins from your wallet.');
}

/** MoonPay takes each order as far as it goes, and the app hears of it. */
export async function finishOrders(
  app: App,
  { swaps }: Awaited<ReturnType<typeof startRamp>>,
  mine: () => unknown,
): Promise<void> {
  for (let step = 0; step < 4; step += 1) {
    await mine();
    await swaps.advance();
  }
  await mine();
  await app.advanceClock(15_000);
}
