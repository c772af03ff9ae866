import { expect, test } from 'vitest';
import type { CoinName } from '#/core/coins/coin_type';
import type { ChainNode } from '../../practice/servers/local_server';
import type { App } from './app';
import { readyPin } from './ready_folder';
import { startApp } from './start_app';

interface Shown {
  readonly chip: string | RegExp;
  /** Null: there is none. */
  readonly banner: string | null;
  readonly sheet: string;
  readonly list: string | RegExp;
}

const fine: Shown = { chip: ' Wallet', banner: null, sheet: 'Up to date', list: / ms$/ };
const failed = { chip: 'Sync failed', banner: "Can't sync with 127.0.0.1:", sheet: 'Sync interrupted' };

interface Trouble extends Shown {
  readonly name: string;
  /** Where others would show nothing new: what follows from a node's silence is written once for all chains. */
  readonly only?: CoinName;
  set(node: ChainNode): unknown;
}

/** What the user's own node does, and what is said of it. */
const troubles: readonly Trouble[] = [
  { ...failed, name: 'dead', only: 'bitcoin', set: (node) => node.stop(), list: 'Unreachable' },
  {
    ...failed,
    name: 'mute',
    only: 'bitcoin',
    set: (node) => Object.assign(node, { isSilent: true }),
    list: 'Unreachable',
  },
  {
    ...failed,
    name: 'endless',
    only: 'ethereum',
    set: (node) => Object.assign(node, { isEndless: true }),
    list: 'Unreachable',
  },
  {
    ...failed,
    name: 'on another chain',
    set: (node) => Object.assign(node, { isOnWrongChain: true }),
    // What chain an Electrum server is on is remembered for a while.
    list: /Wrong network|Sync failed/,
  },
  {
    name: 'behind',
    only: 'ethereum',
    set: (node) => Object.assign(node, { height: node.height - 420 }),
    chip: 'Node is behind',
    banner: 'is 420 blocks behind',
    sheet: 'Your node is behind',
    list: '420 blocks behind',
  },
  { ...fine, name: 'slow', only: 'ethereum', set: (node) => Object.assign(node, { delayMs: 400 }) },
  { ...fine, name: 'limited', set: (node) => Object.assign(node, { isLimited: true }) },
];

export interface TroubledNodes {
  readonly own: ChainNode;
  /** The only preset. */
  readonly preset: ChainNode;
  readonly settings: Readonly<Record<string, string>>;
}

/** Whatever is wrong with a node, chip, banner, details and list say the same of it. */
export function testNodeTrouble(coin: CoinName, start: () => Promise<TroubledNodes>): void {
  test(`${coin}: chip, banner, details and list say the same of each node`, async () => {
    const { own, preset, settings } = await start();
    const app = await startApp({ wallets: [coin], settings, width: 360 });
    await app.enterPin(readyPin);
    await app.showsName(fine.chip);
    await openNodes(app);
    await app.key('node_custom_field').fill(own.url);
    await app.key('node_custom_add').tap();
    await app.text(`Now using ${own.address}`).waitFor();
    await app.back();
    await app.back();

    const possible = troubles.filter(({ only = coin }) => only === coin);
    for (const { name, banner, chip, list, set, sheet } of possible) {
      // The wallet would go there.
      const isAlone = sheet === failed.sheet;
      if (isAlone) {
        await preset.stop();
      }
      await set(own);
      await look(app, chip, name);
      expect(await app.key('node_banner').allInnerTexts()).toEqual(
        banner === null ? [] : [expect.stringContaining(banner)],
      );
      expect(await app.overflow()).toEqual([]);
      await app.key('home_sync_chip').tap();
      await app.shows('sync_details_title', sheet);
      expect(await app.overflow()).toEqual([]);
      await app.text(own.address).last().waitFor();
      expect(await app.text('Your choice').count(), name).toBe(0);
      await app.back();
      await openNodes(app);
      if (isAlone) {
        await app.advanceClock(10_000); // As long as it is given to answer.
      }
      await app.shows(`node_${own.address}`, list);
      expect(await app.overflow()).toEqual([]);
      await app.back();
      await app.back();

      const { height } = preset;
      Object.assign(own, {
        delayMs: 0,
        height,
        isEndless: false,
        isLimited: false,
        isOnWrongChain: false,
        isSilent: false,
      });
      await (name === 'dead' && own.start());
      await look(app, fine.chip, `no longer ${name}`);
      await (isAlone && preset.start());
    }
  });
}

async function openNodes(app: App): Promise<void> {
  await app.key('home_header_settings').tap();
  await app.key('settings_nodes').tap();
}

/** Waits for what takes minutes if nobody hurries it. */
async function look(app: App, chip: string | RegExp, message: string): Promise<void> {
  const isShown = async () => {
    await app.advanceClock(100_000);
    // The next look would cut off requests that a node is just answering.
    return app.shows('home_sync_chip', chip, 2_500).then(
      () => true,
      () => false,
    );
  };
  await expect.poll(isShown, { message, timeout: 30_000, interval: 1 }).toBe(true);
}
