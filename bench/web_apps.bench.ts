/*
 * Measures the time from a web app's request until the wallet draws the sheet that asks the user
 * about it. `timeSheet` starts a practice chain, its node and a practice site, has `openShop`
 * connect and fund a wallet, and then sends the request from inside the shop's page. Start and end
 * are read in two different pages, so both add `performance.timeOrigin` to their clock before the
 * difference is taken.
 */
import { CoinType } from '#/core/coins/coin_type';
import type { App } from '../e2e/driver/app';
import { visit } from '../e2e/driver/visit';
import { EthereumChain } from '../practice/ethereum/ethereum_chain';
import { EthereumNode } from '../practice/ethereum/ethereum_node';
import { PracticeSite } from '../practice/sites/practice_site';
import type { Bench } from './bench';
import { withNewWallet } from './with_new_wallet';

const orderCount = 1_000;

/** Five fields for each order. */
const orders = `{
  types: {
    EIP712Domain: [{ name: 'name', type: 'string' }],
    Order: [['to', 'address'], ['amount', 'uint256'], ['note', 'string'], ['live', 'bool'], ['id', 'bytes32']]
      .map(([name, type]) => ({ name, type })),
    Book: [{ name: 'orders', type: 'Order[]' }],
  },
  primaryType: 'Book',
  domain: { name: 'Shop' },
  message: {
    orders: Array.from({ length: ${orderCount} }, (_, place) =>
      ({ to: own, amount: String(place), note: 'Order ' + place, live: true, id: '0x' + '00'.repeat(32) })),
  },
}`;

export default [
  {
    name: 'A web app wants a message signed, to the sheet',
    unit: 'ms',
    allowed: 100,
    run: () => timeSheet('eth_sign', 'personal_sign', "['Good day', own]"),
  },
  {
    name: 'Typed data with 5,000 fields, to the sheet',
    unit: 'ms',
    allowed: 300,
    // 1,000 orders of five fields make the 5,000. `orders` is source text that is evaluated in the
    // web page, where `own` is known, and this method takes its data as a JSON string.
    run: () => timeSheet('eth_sign', 'eth_signTypedData_v4', `[own, JSON.stringify(${orders})]`),
  },
  {
    name: 'A web app wants to be paid, to the sheet',
    unit: 'ms',
    allowed: 400,
    run: () => timeSheet('eth_tx', 'eth_sendTransaction', "[{ from: own, to: own, value: '0x1' }]"),
  },
] satisfies Bench[];

/** @param params an expression in the page, which knows the wallet as `own` */
async function timeSheet(sheet: string, method: string, params: string): Promise<number> {
  const chain = await EthereumChain.start();
  const servers = [new EthereumNode(null, chain), new PracticeSite()] as const;
  const [node, site] = servers;
  await Promise.all(servers.map((server) => server.start()));
  try {
    return await withNewWallet(
      async (app) => {
        await openShop(app, chain, site);
        // Starts to look before the request goes out, so that a sheet which comes quickly is not
        // noticed late.
        const shown = app.page.evaluate(timeOfSheet, sheet);
        // The request is built before the clock is read, so making and stringifying typed data
        // does not count. It is not awaited because it settles only with an answer to the sheet,
        // and nobody gives one here.
        const asked = await app.webPage.inside(`(() => {
          const own = ethereum.selectedAddress;
          const request = { method: '${method}', params: ${params} };
          const now = performance.timeOrigin + performance.now();
          ethereum.request(request).catch(() => {});
          return now;
        })()`);
        return (await shown) - Number(asked);
      },
      { settings: { ETH_NODES: node.url, ETH_HISTORY_API_URL: node.url } },
      CoinType.ethereum,
    );
  } finally {
    // The servers stop before the chain that the node reads from.
    await Promise.all(servers.map((server) => server.stop()));
    await chain.stop();
  }
}

/** A page that knows a wallet with one ether. */
async function openShop(app: App, chain: EthereumChain, site: PracticeSite): Promise<void> {
  await app.key('floating_tab_2').tap();
  await visit(app, site.page('/shop'));
  await app.webPage.tap('taps'); // Once the page is whole.
  // Settles only after the approval on the next line, so awaiting it here would block that tap.
  void app.webPage.inside("ethereum.request({ method: 'eth_requestAccounts' })");
  await app.key('eth_connect_approve').tap();
  await app.overflow(); // Waits until the sheet has gone.
  // The page knows the address only once it is connected, so the payment has to follow the
  // approval.
  await chain.pay(`${await app.webPage.inside('ethereum.selectedAddress')}`, 10n ** 18n);
  await chain.mine();
}

/** Runs in the app's page: when the sheet is first drawn, by the clock that all pages share. */
function timeOfSheet(key: string): Promise<number> {
  return new Promise((resolve) => {
    const look = () => {
      const isThere = document.querySelector(`[data-key="${key}"]`) !== null;
      // Finding the sheet does not mean that it is drawn yet. The time is therefore taken one
      // frame later: found in one frame's callback, it counts at the next, after the first has
      // been painted.
      requestAnimationFrame(isThere ? () => resolve(performance.timeOrigin + performance.now()) : look);
    };
    look();
  });
}
