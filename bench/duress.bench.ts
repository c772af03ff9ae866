import { CoinType } from '#/core/coins/coin_type';
import type { App } from '../e2e/driver/app';
import { copyReadyWallets, readyPin } from '../e2e/driver/ready_folder';
import type { Bench } from './bench';
import { median } from './median';
import { timeUnlock } from './time_unlock';
import { withApp } from './with_app';

const duressPin = '246800';
const unlocks = 3;
const longestWorkMs = 60_000;

const { values: coins } = CoinType;

export default [
  {
    name: 'Eight decoys, from the tap to the last one',
    unit: 'ms',
    allowed: 10_000,
    run: () => withWallets(coins, async (app) => (await setUp(app)).duration),
  },
  {
    name: 'Longest time without a frame meanwhile',
    unit: 'ms',
    allowed: 100,
    run: () => withWallets(coins, async (app) => (await setUp(app)).longestFrame),
  },
  {
    name: "Another profile's PIN opens its wallet later by",
    unit: 'ms',
    allowed: 50,
    run: () =>
      withWallets([CoinType.zano], async (app) => {
        await setUp(app);
        const times = { loaded: [] as number[], other: [] as number[] };
        for (let unlock = 0; unlock < unlocks; unlock += 1) {
          times.other.push(await timeUnlock(app, duressPin));
          times.loaded.push(await timeUnlock(app, duressPin));
          times.other.push(await timeUnlock(app, readyPin));
          times.loaded.push(await timeUnlock(app, readyPin));
        }
        return median(times.other) - median(times.loaded);
      }),
  },
] satisfies Bench[];

function withWallets<T>(coins: readonly CoinType[], measure: (app: App) => Promise<T>): Promise<T> {
  return withApp(
    async (app) => {
      const browser = app.page.context().browser();
      if (!browser) {
        throw new Error('The page has no browser');
      }
      const names = coins.map(({ name }) => name);
      await copyReadyWallets(browser, names, app.dataFolder);
      await app.start();
      await app.enterPin(readyPin);
      return measure(app);
    },
    { network: 'none' },
  );
}

/** Mirrors all wallets. */
async function setUp(app: App): Promise<{ duration: number; longestFrame: number }> {
  await app.key('home_header_settings').tap();
  await app.key('settings_duress').tap();
  await app.key('duress_intro_cta').tap();
  await app.enterPin(readyPin);
  await app.enterPin(duressPin);
  await app.enterPin(duressPin);
  await app.key('duress_decoys_cta').waitFor();
  const frames = app.page.evaluate(timeFramesUntil, '[data-key="duress_done_cta"]');
  await app.key('duress_decoys_cta').tap();
  await app.key('duress_done_cta').waitFor({ timeout: longestWorkMs });
  return frames;
}

/** Runs in the page, from the first tap to the first frame with such a view. */
function timeFramesUntil(selector: string): Promise<{ duration: number; longestFrame: number }> {
  return new Promise((resolve) => {
    addEventListener(
      'click',
      ({ timeStamp }) => {
        let longestFrame = 0;
        let last = timeStamp;
        const look = (now: number) => {
          longestFrame = Math.max(longestFrame, now - last);
          last = now;
          if (document.querySelector(selector)) {
            resolve({ duration: now - timeStamp, longestFrame });
          } else {
            requestAnimationFrame(look);
          }
        };
        requestAnimationFrame(look);
      },
      { capture: true, once: true },
    );
  });
}
