/*
 * Runs a swap server that sees deposits and pays out through the practice nodes of six chains,
 * with MoonPay's pages on a second port. Two things go on side by side: a loop advances the orders
 * every few seconds, and servePracticeNode answers the app and reads typed words. Trouble words
 * set the server's fate, lie, faults or changes, which is how one server plays many bad providers.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { CoinType } from '#/core/coins/coin_type';
import { IpObserver } from '../ramp/ip_observer';
import { ProviderSite } from '../ramp/provider_site';
import { rampSettings } from '../ramp/ramp_settings';
import type { SwapFate, SwapLie } from '../swaps/swap_faults';
import { SwapServer } from '../swaps/swap_server';
import { chainOverNode } from './chain_over_node';
import { rampTroubles } from './ramp_troubles';
import { servePracticeNode } from './serve_practice_node';
import { faultsOf } from './token_orders';
import { folderWithLedgers } from './zano_practice';

const usualPort = 21_010;
/** MoonPay's pages lie so many ports behind. */
const siteDistance = 2;
const stepMs = 2_000;
const changingRequests = [
  'create',
  'accept-swap-offer',
  'bridge/initiate-swap-route',
  'bridge/deposit-address',
];

/**
 * A server has one fate at a time, so after "expires refunds" only the refunds remain. The same
 * holds for lies.
 */
const wrong = (fate: SwapFate, means: string) => ({ means, changes: { fate } });
const lying = (lie: SwapLie, means: string) => ({ means, changes: { lie } });

/** Runs the services behind swaps until the process ends. */
export async function serveSwaps(port = usualPort): Promise<void> {
  const server = new SwapServer({
    chains: {
      monero: chainOverNode(CoinType.monero, 'monero'),
      bitcoin: chainOverNode(CoinType.bitcoin, 'bitcoin'),
      bitcoinCash: chainOverNode(CoinType.bitcoinCash, 'bitcoin-cash'),
      ethereum: chainOverNode(CoinType.ethereum, 'ethereum'),
      tron: chainOverNode(CoinType.tron, 'tron'),
      solana: chainOverNode(CoinType.solana, 'solana'),
    },
    // Nobody wants to wait a minute for a block of practice coins.
    confirmations: 0,
    tell: (line) => console.info(line),
  });
  server.follow(folderWithLedgers());
  const site = new ProviderSite(server.ramp);
  await site.start(port + siteDistance);
  // Where it can't listen there is none, and rampSettings gets null.
  const observer = IpObserver.canListen ? new IpObserver() : null;
  await observer?.start(port);
  // The loop never ends, so waiting for it here would keep the server from ever listening.
  void keepAdvancing(server);
  // The greeting is put together before this call begins, so the site has to be started by now.
  await servePracticeNode(server, port, {
    greeting: `The services behind swaps listen. They see deposits on the practice nodes that run on this computer, and pay
out there, with coins that are worth nothing.
The key that seals the notes of bridge deposits is new each time. Until this ends, ".env" can have it, too. Then the app
takes no other:
  BRIDGE_NOTE_KEY=${server.bridge.contractDeposits.publicKey}
MoonPay's pages have a certificate that is new each time. The app finds them when it is started with this setting:
  RIVEVIR_WEB_FLAGS='${site.browserFlags.join(' ')}'`,
    // A function, because servePracticeNode calls it only after the server has started.
    settings: () => ({ ...server.settings, ...rampSettings(observer) }),
    troubles: {
      expires: wrong('expires', 'lets each order expire, and sends back what comes later'),
      refunds: wrong('refunds', 'sends deposits back'),
      short: wrong('paysShort', 'pays out a tenth less than it promised'),
      stuck: wrong('sticks', 'never comes to the payout'),
      more: wrong('asksMore', 'asks for more than it has quoted'),
      unpaid: wrong('paysNothing', 'says that it has paid, and has not'),
      another: lying('another', 'tells of another order'),
      back: lying('back', 'says now and then that an order begins anew'),
      numbers: lying('numbers', 'names amounts that cannot be'),
      texts: lying('texts', 'answers with endless texts'),
      mute: {
        means: 'does what it is asked, and never says so',
        changes: { faults: faultsOf(changingRequests, { losesAnswer: true }) },
      },
      ...rampTroubles,
    },
    events: {
      deposit: {
        means: 'the coins of the latest order are there, for chains that do not tell it',
        run() {
          const order = server.latestOrder;
          // An order without an amount of its own gets coins worth 100 dollars.
          order?.takeDeposit(order.terms.amount ?? server.prices.fromDollars(100, order.terms.from.asset));
          return order ? `Order ${order.terms.id} has its deposit.` : 'There is no order yet.';
        },
      },
      rise: {
        means: 'coins cost a tenth more dollars than before',
        run() {
          // Typed twice, the word turns 100 dollars into 110 and then about 121. Enter alone
          // doesn't undo it, because only fields that troubles change are put back.
          for (const [ticker, dollars] of server.prices.dollars) {
            server.prices.dollars.set(ticker, dollars * 1.1);
          }
          return 'Coins cost a tenth more dollars now.';
        },
      },
    },
  });
}

async function keepAdvancing(server: SwapServer): Promise<void> {
  for (;;) {
    // A failed round is told and the next one still comes; without the catch the first error would
    // end the loop for good. The pause starts after a round is done, so rounds never overlap.
    await server.advance().catch((error: Error) => console.info(`A practice node is ill: ${error.message}`));
    await wait(stepMs);
  }
}
