/*
 * Registers what the ramp feature needs with the service locator, and builds the bloc behind its
 * screen. Clients, the repository and the use cases that rest on it alone are lazy singletons.
 * Whatever takes a wallet or something from the payment side is a factory, made afresh each time
 * it is asked for. `createRamp` then gathers these parts around one screen session, so
 * registration must have run before the bloc is requested.
 */
import { Env } from '#/config/env';
import { buildTransferToken } from '#/core/payments/build_transfer';
import { paymentToken } from '#/core/payments/payment';
import { sendRepositoryToken } from '#/core/payments/send_repository';
import { submitTransferToken } from '#/core/payments/submit_transfer';
import { activeProfileToken } from '#/core/profile/active_profile';
import { profilePreferencesToken } from '#/core/profile/profile_preferences';
import { ScreenSession } from '#/core/session/screen_session';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import { getBalancesToken } from '#/core/wallet_data/get_balances';
import { getSwapPayoutAddressToken } from '#/features/swap/domain/use_cases/get_swap_payout_address';
import { initSwapScreens } from '#/features/swap/injection_container';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { IpObserverClient, ipObserverClientToken } from './data/ip_observer_client';
import { RampOrderStore } from './data/ramp_order_store';
import { RampProxyClient, rampProxyClientToken } from './data/ramp_proxy_client';
import { RampRepositoryImpl } from './data/ramp_repository_impl';
import { rampFiatForLocale } from './domain/ramp_fiat_for_region';
import { rampRepositoryToken } from './domain/ramp_repository';
import { CheckSellFunds, checkSellFundsToken } from './domain/sell/check_sell_funds';
import { PrepareSellDeposit, prepareSellDepositToken } from './domain/sell/prepare_sell_deposit';
import { SendSellDeposit, sendSellDepositToken } from './domain/sell/send_sell_deposit';
import { VerifySellDeposit, verifySellDepositToken } from './domain/sell/verify_sell_deposit';
import { GetRampConfig, getRampConfigToken } from './domain/use_cases/get_ramp_config';
import { GetRampOrder, getRampOrderToken } from './domain/use_cases/get_ramp_order';
import { OpenRampSession, openRampSessionToken } from './domain/use_cases/open_ramp_session';
import { RampBloc, rampBlocToken } from './presentation/state/ramp_bloc';

/** Buying and selling, beside the swaps that share their page. */
export function initRampDependencies(): void {
  // The swap feature's own set-up comes in first, as parts below use its payout address.
  sl.registerOnce(initSwapScreens);
  // Resolved right away, unlike the rest, so the device must be registered before this function is
  // called.
  const { clock, http } = sl.get(deviceToken);
  // A function, so that the repository is looked up when a use case is built and not during
  // registration.
  const repository = () => sl.get(rampRepositoryToken);
  sl.registerLazySingleton(rampProxyClientToken, () => new RampProxyClient(http, Env.zaruziApiUrl));
  // The address goes in as a function, which leaves it to the client when to read it. The proxy's
  // address above is read once, when that client is built.
  sl.registerLazySingleton(
    ipObserverClientToken,
    () => new IpObserverClient(http, () => Env.rampIpObserverUrl),
  );
  sl.registerLazySingleton(
    rampRepositoryToken,
    () =>
      new RampRepositoryImpl({
        proxy: sl.get(rampProxyClientToken),
        observer: sl.get(ipObserverClientToken),
      }),
  );
  // Holds nothing but the repository, so one instance can serve every screen.
  sl.registerLazySingleton(getRampConfigToken, () => new GetRampConfig(repository()));
  sl.registerLazySingleton(getRampOrderToken, () => new GetRampOrder(repository()));
  // One instance can run several waits, since each `call` keeps its deadline and its sale to
  // itself.
  sl.registerLazySingleton(
    verifySellDepositToken,
    () => new VerifySellDeposit({ repository: repository(), clock }),
  );
  sl.registerFactory(
    openRampSessionToken,
    () => new OpenRampSession(repository(), sl.get(getSwapPayoutAddressToken)),
  );
  // Keeps the wallet it was given, so a shared instance would go on checking the balance of a
  // wallet that is no longer open.
  sl.registerFactory(checkSellFundsToken, () => new CheckSellFunds(sl.get(walletBaseToken)));
  sl.registerFactory(
    prepareSellDepositToken,
    () => new PrepareSellDeposit(sl.get(buildTransferToken), sl.get(sendRepositoryToken)),
  );
  sl.registerFactory(
    sendSellDepositToken,
    () => new SendSellDeposit(sl.get(sendRepositoryToken), sl.get(submitTransferToken)),
  );
  // The locator passes the wallet's id through to `createRamp`.
  sl.registerFactory(rampBlocToken, createRamp);
}

/** It keeps to the profile in which it is made. */
function createRamp(walletId: string): RampBloc {
  const { clock } = sl.get(deviceToken);
  // The bloc and its `payment` get this same session, which ties what is sent to the screen it was
  // started from.
  const session = new ScreenSession(walletId, sl.get(walletBaseToken), sl.get(walletSessionManagerToken));
  // The profile's id is read once, here. A later switch of profile doesn't move this view, so the
  // order store keeps writing where it began.
  const preferences = sl.get(profilePreferencesToken).view(sl.get(activeProfileToken).id);
  // The wallet id reaches the bloc through `session` alone. Factories such as `checkFunds` are
  // resolved once here, so the bloc keeps these instances for its whole life.
  return new RampBloc({
    session,
    clock,
    payment: sl.get(paymentToken, session),
    store: new RampOrderStore({ preferences, clock }),
    fiat: rampFiatForLocale(navigator.language),
    getConfig: sl.get(getRampConfigToken),
    getOrder: sl.get(getRampOrderToken),
    getBalances: sl.get(getBalancesToken),
    getPayoutAddress: sl.get(getSwapPayoutAddressToken),
    openSession: sl.get(openRampSessionToken),
    checkFunds: sl.get(checkSellFundsToken),
    verifyDeposit: sl.get(verifySellDepositToken),
    prepareDeposit: sl.get(prepareSellDepositToken),
    sendDeposit: sl.get(sendSellDepositToken),
  });
}
