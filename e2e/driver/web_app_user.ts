import type { CoinType } from '#/core/coins/coin_type';
import type { StartedChain, WalletChain } from '../chains/wallet_chain';
import type { App } from './app';
import { readyPin } from './ready_folder';
import { startApp } from './start_app';
import { takePayment } from './test_token_wallets';
import { visit } from './visit';

/** With which the keys of a chain's sheets begin. */
export type SheetKeys = 'eth' | 'solana' | 'tron';

interface WebAppUser {
  readonly app: App;
  readonly chain: WalletChain;
  readonly address: string;
  /** What the payee has once all that has left is in a block. */
  readonly received: () => Promise<bigint>;
}

/** A wallet with 5 coins, whose owner has opened the browser. */
export async function startWebAppUser(
  { of, settings }: StartedChain,
  { decimals, displayName, name, ticker }: CoinType,
): Promise<WebAppUser> {
  const app = await startApp({ wallets: [name], settings, width: 360, reducesMotion: true });
  await app.enterPin(readyPin);
  const chain = of(app);
  const address = await app.addressOf(displayName);
  await chain.fund(address, 5n * 10n ** BigInt(decimals));
  await takePayment(app);
  await app.putAwayPayments();
  await app.shows('home_assets', `5 ${ticker}`, 20_000);
  await app.key('floating_tab_2').tap();
  await app.overflow();
  const received = async () => {
    await chain.mine();
    return chain.received();
  };
  return { app, chain, address, received };
}

/** The open page asks for the wallet, and gets to know it. */
export async function connectPage(app: App, keys: SheetKeys): Promise<void> {
  await app.webPage.tap('connect');
  await app.key(`${keys}_connect_approve`).tap();
  await app.webPage.says('account').toContain('Connected');
}

/** Starts the app, which has ended, and opens the page. */
export async function comeBackTo(app: App, page: string): Promise<void> {
  await app.start();
  await app.enterPin(readyPin);
  await app.key('floating_tab_2').tap();
  await app.overflow(); // Waits until the browser has come to rest.
  await visit(app, page);
}
