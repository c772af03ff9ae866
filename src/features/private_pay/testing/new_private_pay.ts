/*
 * Builds a private pay bloc for tests on a fake device and a fake wallet, with real repositories,
 * session handling and history between them. The bloc's questions to the bridge pass through the
 * repository, are recorded, and are then answered by replaceable functions. Blocs opened from one
 * fixture share its wallet, clock, preferences and records, so a test can open a second one and
 * see what the first left behind.
 */
import { AssetRegistry } from '#/core/assets/asset_registry';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { ok } from '#/core/error/result';
import type { SaveNoteParams } from '#/core/notes/save_note_params';
import { BuildTransfer } from '#/core/payments/build_transfer';
import { SendRepositoryImpl } from '#/core/payments/send_repository_impl';
import { SubmitTransfer } from '#/core/payments/submit_transfer';
import { newPayment } from '#/core/payments/testing/new_payment';
import { ActiveProfile } from '#/core/profile/active_profile';
import { ProfilePreferences } from '#/core/profile/profile_preferences';
import { ScreenSession } from '#/core/session/screen_session';
import { SessionEngineOps } from '#/core/session/session_engine_ops';
import { drive } from '#/core/session/testing/drive';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { historyOfLoadedProfile } from '#/core/swaps/history_of_loaded_profile';
import { SwapHistoryStore } from '#/core/swaps/swap_history_store';
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { GetBalances } from '#/core/wallet_data/get_balances';
import type { NewBridgeOrder } from '#/features/swap/domain/bridge_swaps';
import { ProviderOrder } from '#/features/swap/domain/orders/provider_order';
import type { OrderQuestion, ReceiveQuotesOrder } from '#/features/swap/domain/provider_swap_repository';
import { ProviderQuote } from '#/features/swap/domain/quotes/provider_quote';
import { bridgeProviderId } from '#/features/swap/domain/swap_provider';
import { createFakeDevice } from '#/platform/fake_device';
import { PrivatePayRepositoryImpl } from '../data/private_pay_repository_impl';
import { PrivatePayBloc } from '../presentation/private_pay_bloc';
import {
  PrivatePayAmountChanged,
  PrivatePayConfirmed,
  PrivatePayPayoutSelected,
  PrivatePayRecipientChanged,
  PrivatePayReviewRequested,
  PrivatePayStarted,
} from '../presentation/private_pay_event';

const walletId = 'wallet';
const provider = bridgeProviderId;
const typingMs = 450;

/** An open Zano wallet with 100 tdUSD and 1 ZANO, and a bridge that charges one cent. Tests replace single answers. */
export function newPrivatePay() {
  const { clock, connectivity, lifecycle, preferences } = createFakeDevice();
  const sessions = new WalletSessionManager();
  const wallet = FakeLifecycleWallet.opened(CoinType.zano);
  wallet.setBalance(10n ** 12n);
  // Four decimals: 1,000,000 units are the 100 tdUSD.
  wallet.setBalance(1_000_000n, VerifiedAssets.tdUsd);
  sessions.begin(walletId, wallet);
  const profile = new ActiveProfile();
  // The profile is read through a function, not copied, so a test that sets another id on the
  // profile changes which one these preferences belong to.
  const ofProfiles = new ProfilePreferences(preferences, () => profile.id);
  const notes: { readonly profile: string; readonly saved: SaveNoteParams }[] = [];
  const told: string[] = [];
  /** The bridge's answers, and what it was asked. */
  const bridge = {
    quotes: async ({ amountTo, to }: ReceiveQuotesOrder): Promise<readonly ProviderQuote[]> => {
      // One unit of any payout asset costs one tdUSD, plus a cent. For 25 USDC with 6 decimals:
      // 25,000,000 * 10,000 / 10^6 = 250,000, plus 100 gives 250,100, which is 25.01 tdUSD. The
      // division rounds down, so tiny fractions of the payout cost nothing extra.
      const amountFrom = (amountTo * 10_000n) / 10n ** BigInt(to.decimals) + 100n;
      return [new ProviderQuote({ provider, name: '', ok: true, amountTo, amountFrom, etaMinutes: 5 })];
    },
    order: async ({ amount, amountTo }: NewBridgeOrder): Promise<ProviderOrder> =>
      orderOf({ amount, amountTo }),
    // Echoes the id it was asked about and stays at waiting, so an order makes no progress until a
    // test replaces this answer.
    status: async ({ id }: OrderQuestion): Promise<ProviderOrder> =>
      new ProviderOrder({ provider, id, status: 'waiting' }),
  };
  const asked = {
    quotes: [] as ReceiveQuotesOrder[],
    orders: [] as NewBridgeOrder[],
    statuses: [] as OrderQuestion[],
  };
  // Records the question before the bridge answers, so a question whose answer fails is still on
  // the list.
  const noted = <T>(list: T[], question: T) => {
    list.push(question);
    return question;
  };
  const repository = new PrivatePayRepositoryImpl({
    getQuotes: async () => [],
    // The answer is looked up on the bridge object at each call. That is why a test may replace it
    // even after a bloc was opened; passing the function itself would fix the first one for good.
    getReceiveQuotes: (order) => bridge.quotes(noted(asked.quotes, order)),
    createOrder: (order) => bridge.order(noted(asked.orders, order)),
    getOrderStatus: (question) => bridge.status(noted(asked.statuses, question)),
  });

  const { pass, send } = drive(clock);
  // Each call makes a new screen session and a new bloc over the same wallet and repository.
  const open = () => {
    const session = new ScreenSession(walletId, wallet, sessions);
    return new PrivatePayBloc({
      repository,
      clock,
      connectivity,
      lifecycle,
      payment: newPayment(sessions, { preferences, profile, session, told }),
      history: historyOfLoadedProfile(ofProfiles, profile),
      getBalances: new GetBalances(wallet, new AssetRegistry(preferences)),
      buildTransfer: new BuildTransfer(),
      submitTransfer: new SubmitTransfer(new SendRepositoryImpl(new SessionEngineOps(sessions))),
      saveNote: {
        call: async (note) => {
          // The profile id is taken when the note is saved, which shows under which profile it was
          // written if the test switched in between.
          notes.push({ profile: profile.id, saved: note });
          return ok();
        },
      },
    });
  };
  return {
    asked,
    bridge,
    clock,
    connectivity,
    /** Of the profile that is loaded. */
    history: new SwapHistoryStore(ofProfiles),
    lifecycle,
    notes,
    open,
    pass,
    preferences,
    profile,
    send,
    sessions,
    told,
    wallet,
    /** 25 USDC on Ethereum, for 25.01 tdUSD. */
    async review(): Promise<PrivatePayBloc> {
      const pay = open();
      await send(
        pay,
        new PrivatePayStarted(),
        new PrivatePayRecipientChanged({ input: sampleAddresses.ethereum }),
        new PrivatePayPayoutSelected({ key: 'USDC:ETH' }),
        new PrivatePayAmountChanged({ input: '25' }),
      );
      // The pause belongs between the typed amount and the review request: the quote has to be
      // there before the review is asked for.
      await pass(typingMs);
      await send(pay, new PrivatePayReviewRequested());
      return pay;
    },
    async confirm(pay: PrivatePayBloc): Promise<void> {
      // Confirms the cost quoted at this moment, or zero if there is no quote.
      await send(pay, new PrivatePayConfirmed({ note: 'bill', cost: pay.state.currentQuote?.cost ?? 0n }));
    },
    /** What has left the wallet. */
    get payments() {
      // Worked out anew on each read from the wallet's recorded calls. Read it from the fixture
      // after the payment; a destructured copy keeps the payments of that earlier moment.
      return wallet.calls.flatMap(([call, order]) => (call === 'submitTransfer' ? [order] : []));
    },
  };
}

const depositAddress = `iZ${'1'.repeat(106)}`;

/**
 * The given fields are spread last and win over the defaults, including the status argument.
 * Orders made without an id all share the same one, so a test that needs two distinct orders must
 * name them.
 */
export function orderOf(
  fields: Partial<ConstructorParameters<typeof ProviderOrder>[0]>,
  status: SwapOrderStatus = 'waiting',
): ProviderOrder {
  return new ProviderOrder({ provider, id: 'route|1', status, depositAddress, ...fields });
}
