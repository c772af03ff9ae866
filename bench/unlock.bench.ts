/*
 * Measures the way from the PIN to the wallet's page for three coins. Each case makes a first
 * wallet of its coin and waits for its page; only then does `timeUnlock` reload the app and type
 * the same PIN again.
 */
import type { Bench } from './bench';
import { timeUnlock } from './time_unlock';
import { withApp } from './with_app';

const pin = '135790';

export default [
  {
    name: "From the PIN to the Zano wallet's page",
    unit: 'ms',
    allowed: 1000,
    run: () => timeFirstWallet('zano'),
  },
  {
    name: "From the PIN to the Monero wallet's page",
    unit: 'ms',
    allowed: 1000,
    run: () => timeFirstWallet('monero'),
  },
  {
    name: "From the PIN to the Zcash wallet's page",
    unit: 'ms',
    allowed: 1000,
    run: () => timeFirstWallet('zcash'),
  },
] satisfies Bench[];

function timeFirstWallet(coin: 'zano' | 'monero' | 'zcash'): Promise<number> {
  return withApp(async (app) => {
    await app.start();
    await app.key(`chain_row_${coin}`).tap();
    await app.key('wallets_create').tap();
    await app.choosePin(pin);
    await app.key('home_total_balance').waitFor();
    return timeUnlock(app, pin);
  });
}
