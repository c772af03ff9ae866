/*
 * Puts the swap screen and the swap history over the practice services of a scene, and reads what
 * they show as plain text. Every opening builds its own repositories, over the clock, connection
 * and wallet of the running app. A view goes through `pageFrom`, which renders it once to static
 * markup and strips that to its words. `lookIntoHistory` joins the two: it loads the rows, renders
 * the details of unpaid ones, and holds them against what the wallet says became of each payment.
 */
import { createElement, type ReactElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { vi } from 'vitest';
import { UnexpectedFailure } from '#/core/error/failures';
import { fail, ok } from '#/core/error/result';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { TindralDollarBridgeRepository } from '#/features/swap/data/bridge/repository/tindral_dollar_bridge_repository';
import { TindralDollarBridgeClient } from '#/features/swap/data/bridge/tindral_dollar_bridge_client';
import { CompositeProviderSwapRepository } from '#/features/swap/data/composite_provider_swap_repository';
import { ProviderSwapRepositoryImpl } from '#/features/swap/data/proxy/provider_swap_repository_impl';
import { SwapApiEndpoint } from '#/features/swap/data/proxy/swap_api_endpoint';
import { SwapProxyClient } from '#/features/swap/data/proxy/swap_proxy_client';
import { SwapPairGraph } from '#/features/swap/domain/native/swap_pair_graph';
import { SwapHistoryBloc } from '#/features/swap/presentation/history/swap_history_bloc';
import { SwapHistoryDetails } from '#/features/swap/presentation/history/swap_history_details';
import { SwapHistoryStarted } from '#/features/swap/presentation/history/swap_history_event';
import type { SwapHistoryRow } from '#/features/swap/presentation/history/swap_history_row';
import { UnifiedSwapBloc } from '#/features/swap/presentation/unified_swap_bloc';
import { UnifiedSwapView } from '#/features/swap/presentation/unified_swap_view';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { FakeConnectivity } from '#/platform/connectivity/fake_connectivity';
import type { SwapOrder } from '../../../practice/swaps/swap_order';
import type { SwapServer } from '../../../practice/swaps/swap_server';
import type { OrderScene } from './order_scene';
import type { OpenApp } from './ordering_phone';

const patience = { timeout: 30_000 };
const nothing = () => {};
const unavailable = async () => fail(new UnexpectedFailure('not here'));

export function bridgeOf({ clock, http, wallet }: OpenApp, url: string): TindralDollarBridgeRepository {
  return new TindralDollarBridgeRepository(new TindralDollarBridgeClient(http, url), {
    clock,
    // Gives the wallet that `app` held when `bridgeOf` was called, as the parameter was taken
    // apart then. A wallet opened later needs a new repository.
    openWallet: () => wallet,
    estimateTronDeposit: async () => null,
  });
}

function providersOf(app: OpenApp, url: string): CompositeProviderSwapRepository {
  const proxy = new SwapProxyClient(app.http, url, new SwapApiEndpoint(url));
  const outside = new ProviderSwapRepositoryImpl(proxy, app.clock);
  return new CompositeProviderSwapRepository(outside, bridgeOf(app, url));
}

/** The swap screen of an open wallet, over the outside providers behind this address. */
export function openSwapScreen(app: OpenApp, url: string): UnifiedSwapBloc {
  const providers = providersOf(app, url);
  // Entries further down win over the same names from `app` and `newScreen()`. The pair graph is
  // empty and the calls that share `unavailable` answer with a failure, so quotes and orders come
  // from the providers alone.
  return new UnifiedSwapBloc({
    ...app,
    ...app.newScreen(),
    connectivity: new FakeConnectivity(),
    prices: { usdPrices: async () => new Map() },
    times: { stepMs: 1_000, limitMs: 1_800_000 },
    getProviders: { call: () => providers.getProviders() },
    getCurrencies: { call: () => providers.getCurrencies() },
    getProviderQuotes: {
      // The key decides, not its value: an order that has `amountTo` gets receive quotes, any
      // other goes to `getQuotes`.
      call: (order) => ('amountTo' in order ? providers.getReceiveQuotes(order) : providers.getQuotes(order)),
    },
    createOrder: { call: (order) => providers.createOrder(order) },
    getStatus: { call: (question) => providers.getOrderStatus(question) },
    getSwapPairs: { call: async () => ok(new SwapPairGraph([])) },
    getSwapQuote: { call: unavailable },
    generateProposal: { call: unavailable },
    acceptSwap: { call: unavailable },
    executeDeposit: { call: unavailable },
  });
}

/** The history, once it has asked about all that is open. What it says of deposits has to be what their wallet says. */
export async function lookIntoHistory(
  app: OpenApp,
  { faults, swaps }: Pick<OrderScene, 'faults' | 'swaps'>,
): Promise<readonly SwapHistoryRow[]> {
  const rows = await readHistory(app, swaps.url);
  if (falsehoodsIn(rows, app).length === 0) {
    return rows;
  }
  const later = await readHistory(app, swaps.url); // The wallet can have learnt it meanwhile.
  // Falsehoods of the first reading are dropped. With two false rows at first and one in the
  // second reading, one fault is recorded.
  faults.push(...falsehoodsIn(later, app));
  return later;
}

async function readHistory(app: OpenApp, url: string): Promise<readonly SwapHistoryRow[]> {
  const providers = providersOf(app, url);
  const history = new SwapHistoryBloc({
    ...app,
    registry: { byId: () => null },
    getStatus: { call: (question) => providers.getOrderStatus(question) },
    getProviders: { call: () => providers.getProviders() },
  });
  history.add(new SwapHistoryStarted());
  // Rows can be loaded while their statuses are still being asked for, so the end of `refreshing`
  // is awaited as well. After 30 seconds `waitUntil` throws, and the caller gets no rows.
  await vi.waitUntil(() => history.state.status === 'loaded' && !history.state.refreshing, patience);
  history.close();
  return history.state.rows;
}

/** As its service knows it. The bridge's own ids are a part of those that the app has. */
export function orderOf(swaps: SwapServer, id: string): SwapOrder | null {
  // An id `abc|7` is looked up as `abc`, and one without a bar as it stands.
  return swaps.orders.find(({ terms }) => terms.id === id.split('|')[0]) ?? null;
}

/** Whether the details of a swap say that its coins have left. */
export function saysSent(row: SwapHistoryRow): boolean {
  // The spaces keep the message from matching inside a longer word. They are there even when it
  // fills an element alone, because `pageFrom` turns the tags around it into spaces.
  return pageFrom(createElement(SwapHistoryDetails, { row })).text.includes(` ${SwapOrderMessages.sent} `);
}

function falsehoodsIn(rows: readonly SwapHistoryRow[], { wallet }: OpenApp): readonly string[] {
  return rows.flatMap((row) => {
    const { id, status } = row.entry;
    // A payment that the wallet knows nothing of counts as still leaving, and about such a one no
    // row is called false.
    const standing = wallet.whatBecameOf(id)?.kind ?? 'leaving';
    // Rows with another status are passed over without rendering their details. For an unpaid one
    // that the wallet calls `sent`, details without the message are false; for one that it calls
    // neither `sent` nor `leaving`, details with it are.
    const isFalse = SwapOrderStatus.isUnpaid(status) && saysSent(row) !== (standing === 'sent');
    return isFalse && standing !== 'leaving'
      ? [`the history is wrong about ${id}, which is "${standing}"`]
      : [];
  });
}

/** What stands on a screen, and the keys of what can be pressed there. */
export interface Page {
  readonly text: string;
  has(key: string): boolean;
}

/**
 * Shows the state of this moment and doesn't follow the bloc, so it has to be read again after a
 * change. The handlers can be empty because static markup never calls them.
 */
export function readSwapScreen({ state }: UnifiedSwapBloc): Page {
  return pageFrom(
    createElement(UnifiedSwapView, {
      state,
      add: nothing,
      form: null,
      payer: null,
      onOpenHistory: nothing,
      onLeave: nothing,
    }),
  );
}

export function pageFrom(screen: ReactElement): Page {
  const markup = renderToStaticMarkup(screen);
  // Tags become spaces, so that words of neighbouring elements don't run together. `&amp;` comes
  // last: decoded first, a literal `&amp;#x27;` would end as an apostrophe. Other entities, such
  // as `&lt;`, stay as they are.
  const text = markup
    .replace(/<[^>]*>/g, ' ')
    .replaceAll('&#x27;', "'")
    .replaceAll('&amp;', '&');
  // Keys are looked up in the markup, not in the text, so a key with a character that React
  // escapes in attributes has to be given in its escaped form.
  return { text: text.replace(/\s+/g, ' '), has: (key) => markup.includes(`data-key="${key}"`) };
}
