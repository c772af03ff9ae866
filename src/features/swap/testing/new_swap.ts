/*
 * Runs a real UnifiedSwapBloc over a fake device and a fake wallet, while quotes, orders,
 * statuses, native swaps and bridge deposits come from a table of scripted answers. `newSwap` sets
 * up the wallet, its session and the stores once; `open` then builds a bloc over them, and `begin`
 * also sends it the start event. The bloc, the expiry of native quotes and `drive` share one
 * clock, and everything stored shares one set of preferences. The returned objects are the live
 * ones, so a test can change prices, answers or the wallet while a bloc is open.
 */
import { AssetRegistry } from '#/core/assets/asset_registry';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { NetworkFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import { BuildTransfer } from '#/core/payments/build_transfer';
import { SendRepositoryImpl } from '#/core/payments/send_repository_impl';
import { SubmitTransfer } from '#/core/payments/submit_transfer';
import { newPayment } from '#/core/payments/testing/new_payment';
import type { UsdPrices } from '#/core/prices/price_service';
import { ActiveProfile } from '#/core/profile/active_profile';
import { ProfilePreferences } from '#/core/profile/profile_preferences';
import { ScreenSession } from '#/core/session/screen_session';
import { SessionEngineOps } from '#/core/session/session_engine_ops';
import { drive } from '#/core/session/testing/drive';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { historyOfLoadedProfile } from '#/core/swaps/history_of_loaded_profile';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { SwapHistoryStore } from '#/core/swaps/swap_history_store';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { GetBalances } from '#/core/wallet_data/get_balances';
import { createFakeDevice } from '#/platform/fake_device';
import type { BridgeDeposit, BridgeDepositReceipt } from '../domain/bridge/bridge_deposit';
import { SwapPairGraph } from '../domain/native/swap_pair_graph';
import { SwapQuote } from '../domain/native/swap_quote';
import type { SwapProposal, SwapResult, SwapToAccept } from '../domain/native/swap_repository';
import { ProviderOrder } from '../domain/orders/provider_order';
import type { NewProviderOrder, OrderQuestion } from '../domain/provider_swap_repository';
import { ProviderQuote } from '../domain/quotes/provider_quote';
import { SwapAddressValidator } from '../domain/swap_address_validator';
import type { GenerateSwapProposalParams } from '../domain/use_cases/generate_swap_proposal';
import type { GetProviderQuotesParams } from '../domain/use_cases/get_provider_quotes';
import { GetSwapPayoutAddress } from '../domain/use_cases/get_swap_payout_address';
import type { GetSwapQuoteParams } from '../domain/use_cases/get_swap_quote';
import { UnifiedSwapBloc } from '../presentation/unified_swap_bloc';
import { UnifiedSwapStarted } from '../presentation/unified_swap_event';

/**
 * The session is begun and each screen session is opened under this same id.
 */
const walletId = 'wallet';
/**
 * What `getProviders` gives in `newSwap`: the list of providers fails to load, while quotes still
 * arrive.
 */
const offline = fail(new NetworkFailure('offline'));

/** What the services of the other side answer. Tests replace single ones. */
function usualAnswers(clock: { now(): number }) {
  // A new object for each `newSwap`, so an answer replaced in one test does not reach the next.
  return {
    /** Two coins for one, at any amount. */
    quotes: async (order: GetProviderQuotesParams): Promise<Result<readonly ProviderQuote[]>> => {
      // The presence of the key decides, not its value. An order for 200n to be received gets
      // `amountFrom` 100n; an order that sends 100n gets `amountTo` 200n and `amountFrom` null.
      // Bigint division drops the rest, so 201n to be received also costs 100n.
      const isReceived = 'amountTo' in order;
      const amountTo = isReceived ? order.amountTo : order.amount * 2n;
      const amountFrom = isReceived ? order.amountTo / 2n : null;
      const { rateType } = order;
      return ok([
        new ProviderQuote({ provider: 'swift', name: 'Swift', ok: true, amountTo, amountFrom, rateType }),
      ]);
    },
    // The id is '1' each time, so a test that makes two orders and must tell them apart needs its
    // own answer here.
    order: async ({ amount, provider }: NewProviderOrder): Promise<Result<ProviderOrder>> =>
      ok(
        new ProviderOrder({
          provider,
          id: '1',
          status: 'waiting',
          amount,
          amountTo: amount * 2n,
          depositAddress: 'deposit-address',
        }),
      ),
    // Repeats the provider and id of the question and stays at 'waiting', so an order gets no
    // further until a test replaces this answer.
    status: async (question: OrderQuestion): Promise<Result<ProviderOrder>> =>
      ok(new ProviderOrder({ provider: question.provider, id: question.id, status: 'waiting' })),
    // The expiry counts from the fake clock at the moment of the call: asked at 5_000, the quote
    // ends at 65_000. It runs out only when the test moves that clock.
    nativeQuote: async ({ amount, pair }: GetSwapQuoteParams): Promise<Result<SwapQuote>> =>
      ok(
        new SwapQuote({
          pair,
          sendAmount: amount,
          receiveAmount: amount * 2n,
          counterpartyAddress: 'Zx',
          expiresAt: clock.now() + 60_000,
          offerId: 'offer',
        }),
      ),
    // Names the same offer as `nativeQuote`; a test that changes the id in one will want it in the
    // other.
    proposal: async (_: GenerateSwapProposalParams): Promise<Result<SwapProposal>> =>
      ok({ rawProposalHex: 'c0ffee', offerId: 'offer' }),
    // `record` is awaited before the answer is given, so whoever listens has the transaction id
    // before the swap counts as accepted. Both carry the same id.
    accept: async ({ record }: SwapToAccept): Promise<Result<SwapResult> | null> => {
      await record?.('native-tx', true);
      return ok({ txId: 'native-tx', status: null });
    },
    // As with `accept`, the id of the order is handed over and awaited before the receipt, which
    // repeats it.
    bridgeDeposit: async (deposit: BridgeDeposit): Promise<Result<BridgeDepositReceipt>> => {
      await deposit.onOrder?.('deposit:1');
      return ok({ orderId: 'deposit:1', txId: '0x1', spentAmount: null });
    },
  };
}

/** The rules of addresses are loaded when they are first needed, which no fake timer waits for. */
export async function loadAddressRules(): Promise<void> {
  // One coin after another, each with its own sample address and its ticker as both asset and
  // network. The verdict is dropped, since only the loading matters. Await this before fake timers
  // have to carry a test.
  for (const { name, ticker } of CoinType.values) {
    await SwapAddressValidator.validate(ticker, sampleAddresses[name], ticker);
  }
}

/** An open, synced wallet with ten coins over a device in memory, and scripted services on all ways by which it swaps. */
export function newSwap(coin: CoinType) {
  const { clock, connectivity, preferences } = createFakeDevice();
  const sessions = new WalletSessionManager();
  const wallet = FakeLifecycleWallet.opened(coin);
  wallet.address = sampleAddresses[coin.name];
  // The power is taken first: with 8 decimals this is 1_000_000_000n. Address, balance and sync
  // status are all set before the session begins, so no screen meets a half-prepared wallet.
  wallet.setBalance(10n * 10n ** BigInt(coin.decimals));
  wallet.emit(SyncedSyncStatus.instance);
  sessions.begin(walletId, wallet);
  const profile = new ActiveProfile();
  const answers = usualAnswers(clock);
  // Empty until a test fills it. Each request for prices gets a copy, so a later change is seen at
  // the next request and not before.
  const usdPrices = new Map<string, number>();
  // Handed out as this very array, unlike the prices, so fill it in place; there is no way to put
  // another array here.
  const catalogue: SwapAsset[] = [];
  /** The orders that were made, and what was asked about them. */
  const asked = { orders: [] as NewProviderOrder[], statuses: [] as OrderQuestion[] };
  const told: string[] = [];
  // The id is passed as a function, so it can be read again after a test has changed the profile.
  const ofProfiles = new ProfilePreferences(preferences, () => profile.id);
  /** Of the profile that is loaded, as the app's own one. */
  const history = new SwapHistoryStore(ofProfiles);
  // Transfers are submitted through the same session manager that holds the fake wallet.
  const repository = new SendRepositoryImpl(new SessionEngineOps(sessions));

  // Each call makes a new screen session and bloc over the same wallet, preferences and history,
  // which is how a test leaves the screen and comes back. The bloc is not started yet; `begin`
  // does that.
  const open = () => {
    const session = new ScreenSession(walletId, wallet, sessions);
    // The scripted calls go through arrow functions that look up `answers` when they run. Passing
    // `answers.quotes` itself would fix the first version, and a replacement made after opening
    // would go unnoticed.
    return new UnifiedSwapBloc({
      session,
      payment: newPayment(sessions, { preferences, profile, session, told }),
      preferences,
      history: historyOfLoadedProfile(ofProfiles, profile),
      clock,
      connectivity,
      prices: { usdPrices: async (): Promise<UsdPrices> => new Map(usdPrices) },
      getBalances: new GetBalances(wallet, new AssetRegistry(preferences)),
      getPayoutAddress: new GetSwapPayoutAddress(wallet),
      getProviders: { call: async () => offline },
      getCurrencies: { call: async () => ok(catalogue) },
      getProviderQuotes: { call: (order) => answers.quotes(order) },
      getSwapPairs: { call: async () => ok(new SwapPairGraph([])) },
      getSwapQuote: { call: (order) => answers.nativeQuote(order) },
      generateProposal: { call: (order) => answers.proposal(order) },
      acceptSwap: { call: (swap) => answers.accept(swap) },
      createOrder: {
        // Noted before it is answered, so an order that fails or never settles is still counted.
        // Questions about the status are kept the same way.
        call: (order) => {
          asked.orders.push(order);
          return answers.order(order);
        },
      },
      getStatus: {
        call: (question) => {
          asked.statuses.push(question);
          return answers.status(question);
        },
      },
      buildTransfer: new BuildTransfer(),
      submitTransfer: new SubmitTransfer(repository),
      executeDeposit: { call: (deposit) => answers.bridgeDeposit(deposit) },
    });
  };
  // Must be the clock that the bloc was given, or passing time here would not move the time it
  // reads.
  const { pass, send } = drive(clock);
  const begin = async () => {
    const swap = open();
    await send(swap, new UnifiedSwapStarted());
    return swap;
  };
  return {
    answers,
    asked,
    begin,
    catalogue,
    clock,
    connectivity,
    history,
    open,
    pass,
    preferences,
    profile,
    send,
    sessions,
    told,
    usdPrices,
    wallet,
  };
}
