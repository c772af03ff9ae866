/*
 * Puts the user's own node through a list of troubles and checks that the chip, the banner, the
 * details sheet and the node list agree about each. A chain supplies an own node and a preset; the
 * test types in the own node and then goes through the troubles with the same running app. Each
 * round therefore has to cure the node and see a fine chip before the next one begins. The app's
 * clock is pushed forward so that long waits pass quickly.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { expect, test } from 'vitest';
import type { CoinName } from '#/core/coins/coin_type';
import { ElectrumServer } from '../practice/bitcoin/electrum_server';
import { LocalChain } from '../practice/bitcoin/local_chain/local_chain';
import { EthereumNode } from '../practice/ethereum/ethereum_node';
import { startEthereum } from '../practice/ethereum/start_ethereum';
import type { ChainNode } from '../practice/servers/local_server';
import { startServer } from '../practice/servers/start_server';
import type { App } from './driver/app';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

/**
 * What the four places are expected to say during one trouble. A regular expression stands where
 * the text varies, such as a measured time in milliseconds.
 */
interface Shown {
  readonly chip: string | RegExp;
  /** Null: there is none. */
  readonly banner: string | null;
  readonly sheet: string;
  readonly list: string | RegExp;
}

const fine: Shown = { chip: ' Wallet', banner: null, sheet: 'Up to date', list: / ms$/ };
/**
 * Has no list text, because the troubles that share the rest differ there. The banner ends before
 * the port, which is not known in advance.
 */
const failed = { chip: 'Sync failed', banner: "Can't sync with 127.0.0.1:", sheet: 'Sync interrupted' };

/** What the user's own node does, and what is said of it. */
const troubles: readonly (Shown & { readonly name: string; set(node: ChainNode, app: App): unknown })[] = [
  { ...failed, name: 'dead', set: (node) => node.stop(), list: 'Unreachable' },
  { ...failed, name: 'mute', set: (node) => Object.assign(node, { isSilent: true }), list: 'Unreachable' },
  {
    ...failed,
    name: 'endless',
    set: (node) => Object.assign(node, { isEndless: true }),
    list: 'Unreachable',
  },
  {
    ...failed,
    name: 'on another chain',
    // Wallets ask for it when they connect.
    async set(node, app) {
      // The order matters: the app must have noticed the lost connection before the node returns
      // on the wrong chain, since a wallet that stayed connected might not ask again.
      await node.stop();
      await look(app, failed.chip, 'dead before it changes its chain');
      node.isOnWrongChain = true;
      await node.start();
    },
    // Some chains' servers are asked only once where they are.
    list: /Wrong network|Sync failed/,
  },
  {
    name: 'behind',
    // Read when the trouble is set, so a node at height 1,000 would drop to 580 and the texts
    // would say 420.
    set: (node) => Object.assign(node, { height: node.height - 420 }),
    chip: 'Node is behind',
    banner: 'is 420 blocks behind',
    sheet: 'Your node is behind',
    list: '420 blocks behind',
  },
  { ...fine, name: 'slow', set: (node) => Object.assign(node, { delayMs: 400 }) },
  { ...fine, name: 'limited', set: (node) => Object.assign(node, { isLimited: true }) },
];

/**
 * The two nodes a test needs, with the settings that make the app know the preset. The own node
 * isn't in them and has to be typed in.
 */
interface Nodes {
  readonly own: ChainNode;
  /** The only preset. */
  readonly preset: ChainNode;
  readonly settings: Readonly<Record<string, string>>;
}

/**
 * Partial, since not every coin has nodes here; test.each makes one test from each entry. Both
 * nodes of an entry must serve the same chain, or a healthy own node would not agree with the
 * preset.
 */
const chains: Partial<Record<CoinName, () => Promise<Nodes>>> = {
  async bitcoin() {
    const chain = new LocalChain();
    const [own, preset] = [new ElectrumServer(chain), new ElectrumServer(chain)];
    await Promise.all([startServer(own), startServer(preset)]);
    return { own, preset, settings: { BTC_NODES: preset.url } };
  },
  async ethereum() {
    const { chain, node, settings } = await startEthereum();
    return { own: await startServer(new EthereumNode(null, chain)), preset: node, settings };
  },
};

test.each(Object.entries(chains))(
  '%s: chip, banner, details and list say the same of a node that is',
  async (coin, start) => {
    const { own, preset, settings } = await start();
    const app = await startApp({ wallets: [coin as CoinName], settings, width: 360 });
    await app.enterPin(readyPin);
    await app.shows('home_sync_chip', fine.chip);
    await openNodes(app);
    await app.key('node_custom_field').fill(own.url);
    await app.key('node_custom_add').tap();
    await app.text(`Now using ${own.address}`).waitFor();
    await app.back();
    await app.back();

    for (const { name, banner, chip, list, set, sheet } of troubles) {
      // The wallet would go there.
      const isAlone = sheet === failed.sheet;
      // True for the four troubles that spread failed. A node that is merely behind, slow or
      // limited keeps the preset running beside it.
      if (isAlone) {
        await preset.stop();
      }
      await set(own, app);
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

      // Undoes whatever the trouble set, so new troubles that change another property need it
      // reset here too. The height comes from the preset, which no trouble alters.
      const { height } = preset;
      Object.assign(own, {
        delayMs: 0,
        height,
        isEndless: false,
        isLimited: false,
        isOnWrongChain: false,
        isSilent: false,
      });
      // Only the dead node is still stopped; the one on another chain was started again by its own
      // trouble.
      await (name === 'dead' && own.start());
      await look(app, fine.chip, `no longer ${name}`);
      // Comes after the chip is fine, which proves that the wallet recovered through its own node
      // and not through the preset.
      await (isAlone && preset.start());
    }
  },
);

/**
 * Starts from the home screen, so callers go back twice to return there.
 */
async function openNodes(app: App): Promise<void> {
  await app.key('home_header_settings').tap();
  await app.key('settings_nodes').tap();
}

/** Waits for what takes minutes if nobody hurries it. */
async function look(app: App, chip: string | RegExp, message: string): Promise<void> {
  const read = async () => {
    // Lets 100 seconds pass in the app before each read, so ten reads cover more than a quarter of
    // an hour.
    await app.advanceClock(100_000);
    // The next look would cut off requests that a node is just answering.
    await wait(chip === fine.chip ? 2_500 : 100);
    return app.key('home_sync_chip').innerText();
  };
  // The timeout is in real time. A plain string only has to occur somewhere in the chip, while a
  // failure shows the message, which names the trouble.
  await expect.poll(read, { message, timeout: 30_000, interval: 100 }).toMatch(chip);
}
