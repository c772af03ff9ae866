import type { CoinType } from '#/core/coins/coin_type';
import type { StartedChain, WalletChain } from '../chains/wallet_chain';
import type { App } from './app';
import { readyPin } from './ready_folder';
import { startApp } from './start_app';
import { takePayment } from './test_token_wallets';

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
