/*
 * Builds the ramp's bloc with its real use cases over fakes in memory, for tests that drive time
 * by hand. One wallet, one set of preferences and one MoonPay are shared by all blocs that come
 * from the same call, so a test can open a second screen and find what the first one left. Tests
 * change MoonPay's answers through `moonPay`, act through `begin` and `send`, and then look at the
 * stores, `told` or the wallet.
 */
import { AssetRegistry } from '#/core/assets/asset_registry';
import type { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { ok, type Result } from '#/core/error/result';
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
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { GetBalances } from '#/core/wallet_data/get_balances';
import { GetSwapPayoutAddress } from '#/features/swap/domain/use_cases/get_swap_payout_address';
import { createFakeDevice } from '#/platform/fake_device';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { RampOrderStore } from '../data/ramp_order_store';
import type { RampConfig } from '../domain/ramp_config';
import type { RampFlow } from '../domain/ramp_flow';
import type { RampOrder } from '../domain/ramp_order';
import type { RampRepository } from '../domain/ramp_repository';
import { RampSession } from '../domain/ramp_session';
import { CheckSellFunds } from '../domain/sell/check_sell_funds';
import { PrepareSellDeposit } from '../domain/sell/prepare_sell_deposit';
import { SendSellDeposit } from '../domain/sell/send_sell_deposit';
import { VerifySellDeposit } from '../domain/sell/verify_sell_deposit';
import { OpenRampSession } from '../domain/use_cases/open_ramp_session';
import { RampBloc } from '../presentation/state/ramp_bloc';
import { RampStarted } from '../presentation/state/ramp_event';
import { sampleRampConfig } from './sample_ramp';

const walletId = 'wallet';

/** An open wallet with ten coins over a device in memory, and a MoonPay that says what the test wants. For fake timers. */
export function newRamp(coin: CoinType) {
  const { clock, preferences } = createFakeDevice();
  const sessions = new WalletSessionManager();
  const wallet = FakeLifecycleWallet.opened(coin);
  wallet.address = sampleAddresses[coin.name];
  // In the coin's smallest unit: with 8 decimals this is 10 * 10^8 = 1,000,000,000.
  wallet.setBalance(10n * 10n ** BigInt(coin.decimals));
  // A bloc opened later takes its wallet from the session manager, so the session has to begin
  // first.
  sessions.begin(walletId, wallet);
  const profile = new ActiveProfile();
  // The profile is read through a function, so a test that switches it is followed from then on.
  const ofProfiles = new ProfilePreferences(preferences, () => profile.id);
  const told: string[] = [];

  // Tests replace these functions to change an answer. The result types are wider than the
  // defaults, so a failure can be given too.
  const moonPay = {
    config: async (): Promise<Result<RampConfig>> => ok(sampleRampConfig()),
    /** Null: it doesn't know the order. */
    order: async (_id: string): Promise<Result<RampOrder | null>> => ok(null),
    asked: [] as string[],
  };
  // Counts across all blocs of this call, so orders of a second screen don't repeat the ids of the
  // first: 'order-1', then 'order-2'.
  let opened = 0;
  // Looks up `moonPay.config` and `moonPay.order` at each call and doesn't keep them, so an answer
  // replaced after the bloc was made still counts.
  const repository: RampRepository = {
    config: () => moonPay.config(),
    // Opening a session succeeds whatever `moonPay` says. The request's own fields go into the
    // session unchanged, with fixed addresses added.
    openSession: async (request) =>
      ok(
        new RampSession({ ...request, url: 'https://moonpay.example', returnUrl: 'https://wallet.example' }),
      ),
    order: (id) => {
      // Noted before the answer, so a question that fails is counted as well.
      moonPay.asked.push(id);
      return moonPay.order(id);
    },
  };
  // Preparing and sending a deposit share this repository, so both work on the same wallet
  // sessions.
  const sending = new SendRepositoryImpl(new SessionEngineOps(sessions));
  // Bound to the given profile, whichever one is active, so a test can look into the store of a
  // profile that it has left.
  const storeOf = (id: ActiveProfile['id']) =>
    new RampOrderStore({ preferences: ofProfiles.view(id), clock });

  const open = () => {
    // Each opened screen has a session of its own. Without a wallet in the manager, it gets the
    // one made above.
    const session = new ScreenSession(walletId, sessions.wallet ?? wallet, sessions);
    const getPayoutAddress = new GetSwapPayoutAddress(session.wallet);
    // The store is chosen here, by the profile active at this moment. A bloc that is already open
    // keeps its store when the profile changes, and only the next `open` takes the new one.
    return new RampBloc({
      session,
      clock,
      payment: newPayment(sessions, { preferences, profile, session, told }),
      store: storeOf(profile.id),
      fiat: 'usd',
      getConfig: { call: (fiat) => repository.config(fiat) },
      getOrder: { call: ({ flow, orderId }) => repository.order(orderId, flow) },
      getBalances: new GetBalances(session.wallet, new AssetRegistry(preferences)),
      getPayoutAddress,
      openSession: new OpenRampSession(repository, getPayoutAddress, () => `order-${++opened}`),
      checkFunds: new CheckSellFunds(session.wallet),
      verifyDeposit: new VerifySellDeposit({ repository, clock }),
      prepareDeposit: new PrepareSellDeposit(new BuildTransfer(), sending),
      sendDeposit: new SendSellDeposit(sending, new SubmitTransfer(sending)),
    });
  };
  // Both work with the fake clock that the bloc, the stores and the deposit check also read, so
  // time in a test has one source.
  const { pass, send } = drive(clock);
  // Opens a screen and sends its first event, and hands over the bloc once `send` is done. A test
  // that has to see the bloc before its start uses `open`.
  const begin = async (flow: RampFlow, assetId: string | null = null) => {
    const ramp = open();
    await send(ramp, new RampStarted({ flow, assetId }));
    return ramp;
  };
  return {
    begin,
    clock,
    moonPay,
    /** What the next start of the app finds. */
    onDisk: () => new RampOrderStore({ preferences: new FakePreferences(preferences.saved), clock }),
    open,
    pass,
    preferences,
    profile,
    send,
    sessions,
    /** Of the profile that was loaded at first. */
    store: storeOf(profile.id),
    storeOf,
    told,
    wallet,
  };
}
