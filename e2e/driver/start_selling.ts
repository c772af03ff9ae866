import { VerifiedAssets } from '#/core/assets/verified_assets';
import { startEthereum } from '../../practice/ethereum/start_ethereum';
import { startRamp } from '../../practice/ramp/start_ramp';
import { openRamp } from './ramp';
import { readyPin } from './ready_folder';
import { startApp } from './start_app';

const { usdtOnEthereum: usdt } = VerifiedAssets;
const ether = 10n ** 18n;

/** Someone with 2 ETH and 500 USDT is about to sell some of them. */
export async function startSelling(browserFlags: readonly string[] = []) {
  const { chain, node, settings } = await startEthereum();
  const ramp = await startRamp({ ethereum: chain });
  const app = await startApp({
    wallets: ['ethereum'],
    settings: { ...ramp.settings, ...settings },
    browserFlags: [...ramp.site.browserFlags, ...browserFlags],
    width: 360,
    reducesMotion: true,
  });
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  const own = await app.addressOf('Ethereum');
  await chain.pay(own, 2n * ether);
  await chain.mint(usdt.contract ?? '', own, 500_000_000n);
  await chain.mine();
  await app.advanceClock(15_000);
  await app.shows('home_assets', '2 ETH');
  await openRamp(app, 'Sell');
  return { app, chain, node, own, ramp };
}
