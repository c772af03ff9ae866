import { setTimeout as wait } from 'node:timers/promises';
import type { Bench } from './bench';
import { timeLastTapTo } from './time_last_tap_to';
import { withApp } from './with_app';

const pin = '135790';
/** Nobody types faster. The app gets ready meanwhile. */
const betweenDigitsMs = 150;

export default [
  {
    name: "From the PIN to the Zano wallet's page",
    unit: 'ms',
    allowed: 1000,
    run: () => timeUnlock('zano'),
  },
  {
    name: "From the PIN to the Monero wallet's page",
    unit: 'ms',
    allowed: 1000,
    run: () => timeUnlock('monero'),
  },
  {
    name: "From the PIN to the Zcash wallet's page",
    unit: 'ms',
    allowed: 1000,
    run: () => timeUnlock('zcash'),
  },
] satisfies Bench[];

function timeUnlock(coin: 'zano' | 'monero' | 'zcash'): Promise<number> {
  return withApp(async (app) => {
    await app.start();
    await app.key(`chain_row_${coin}`).tap();
    await app.key('wallets_create').tap();
    await app.choosePin(pin);
    await app.key('home_total_balance').waitFor();

    await app.reload();
    const time = app.page.evaluate(timeLastTapTo, '[data-key="home_total_balance"]');
    for (const digit of pin) {
      await wait(betweenDigitsMs);
      await app.key(`pin_key_${digit}`).tap();
    }
    return time;
  });
}
