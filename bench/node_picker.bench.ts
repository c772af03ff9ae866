import { setTimeout as wait } from 'node:timers/promises';
import type { App } from '../e2e/driver/app';
import { EthereumNode } from '../practice/ethereum/ethereum_node';
import type { Bench } from './bench';
import { timeLastTapTo } from './time_last_tap_to';
import { withApp } from './with_app';

const pin = '135790';

export default [
  {
    name: 'From a tap to the security settings',
    unit: 'ms',
    allowed: 150,
    run: () => timePage('settings_security', '[data-key="security_change_pin"]'),
  },
  {
    name: 'From a tap to the choice of nodes',
    unit: 'ms',
    allowed: 150,
    run: () => timePage('settings_nodes', '[data-key="node_automatic"]'),
  },
  {
    name: 'First speeds of ten nodes, half of them dead',
    unit: 'ms',
    allowed: 450,
    run: () => timePage('settings_nodes', '[data-quality="good"]'),
  },
] satisfies Bench[];

/** From a tap on a row of the settings to the first frame with such a view. */
async function timePage(row: string, selector: string): Promise<number> {
  const nodes = Array.from({ length: 10 }, () => new EthereumNode());
  await Promise.all(nodes.map((node) => node.start()));
  const settings = { ETH_NODES: nodes.map(({ url }) => url).join(' ') };
  // In turn one that refuses connections and one that takes them and says nothing.
  for (const [index, node] of nodes.entries()) {
    node.isSilent = index % 4 === 1;
    if (index % 4 === 3) {
      await node.stop();
    }
  }
  try {
    return await withApp(
      async (app) => {
        await openSettings(app);
        const time = app.page.evaluate(timeLastTapTo, selector);
        await app.key(row).tap();
        return time;
      },
      { settings },
    );
  } finally {
    await Promise.all(nodes.map((node) => node.stop()));
  }
}

async function openSettings(app: App): Promise<void> {
  await app.start();
  await app.key('chain_row_ethereum').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(pin);
  await app.key('home_header_settings').tap();
  await app.key('settings_nodes').waitFor();
  // Nobody taps before the page has come to rest.
  await wait(500);
}
