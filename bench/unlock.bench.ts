import type { Bench } from './bench';
import { withApp } from './with_app';

const pin = '135790';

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
    allowed: 2000,
    run: () => timeUnlock('monero'),
  },
] satisfies Bench[];

function timeUnlock(coin: 'zano' | 'monero'): Promise<number> {
  return withApp(async (app) => {
    await app.start();
    await app.key(`chain_row_${coin}`).tap();
    await app.key('wallets_create').tap();
    await app.choosePin(pin);
    await app.key('home_address').waitFor();

    await app.reload();
    const time = app.page.evaluate(timeLastTapToAddress);
    await app.enterPin(pin);
    return time;
  });
}

/** Runs in the page, where no answer of the browser's driver takes part in the time. */
function timeLastTapToAddress(): Promise<number> {
  return new Promise((resolve) => {
    let lastTap = 0;
    addEventListener(
      'click',
      ({ timeStamp }) => {
        lastTap = timeStamp;
      },
      true,
    );
    const look = (now: number) => {
      if (document.querySelector('[data-key="home_address"]')) {
        resolve(now - lastTap);
      } else {
        requestAnimationFrame(look);
      }
    };
    requestAnimationFrame(look);
  });
}
