/*
 * Wires the swap feature into the locator. `initSwapScreens` is the widest entry: it runs the
 * set-up for swaps within Zano, for swaps across chains and for what they depend on, then
 * registers the two state holders. Lazy singletons look their dependencies up inside their
 * builders, so a token may be registered after the code that refers to it. What is bound to a
 * wallet or a screen is a factory instead.
 */
import { Env } from '#/config/env';
import { buildTransferToken } from '#/core/payments/build_transfer';
import { initTransfers } from '#/core/payments/init_transfers';
import { paymentToken } from '#/core/payments/payment';
import { submitTransferToken } from '#/core/payments/submit_transfer';
import { priceServiceToken } from '#/core/prices/price_service';
import { activeProfileToken } from '#/core/profile/active_profile';
import { preferencesToken, profilePreferencesToken } from '#/core/profile/profile_preferences';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { ScreenSession } from '#/core/session/screen_session';
import { walletEngineOpsToken } from '#/core/session/session_engine_ops';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { historyOfLoadedProfile } from '#/core/swaps/history_of_loaded_profile';
import { initSwapHistory } from '#/core/swaps/init_swap_history';
import { walletBaseToken } from '#/core/wallet/lifecycle_wallet';
import { zanoSwapOpsToken } from '#/core/wallet/wallet_capabilities';
import { getBalancesToken } from '#/core/wallet_data/get_balances';
import { initContactsDependencies } from '#/features/contacts/injection_container';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { TindralSwapDepositService } from './data/bridge/ethereum/tindral_swap_deposit_service';
import { TindralDollarBridgeRepository } from './data/bridge/repository/tindral_dollar_bridge_repository';
import { TindralDollarBridgeClient } from './data/bridge/tindral_dollar_bridge_client';
import { TindralSwapTronDepositService } from './data/bridge/tron/tindral_swap_tron_deposit_service';
import { CompositeProviderSwapRepository } from './data/composite_provider_swap_repository';
import { ProviderSwapRepositoryImpl } from './data/proxy/provider_swap_repository_impl';
import { SwapApiEndpoint } from './data/proxy/swap_api_endpoint';
import { SwapProxyClient } from './data/proxy/swap_proxy_client';
import { SwapQuoteClient } from './data/server/swap_quote_client';
import { SwapRepositoryImpl } from './data/server/swap_repository_impl';
import { bridgeSwapsToken } from './domain/bridge_swaps';
import { swapRepositoryToken } from './domain/native/swap_repository';
import { providerSwapRepositoryToken } from './domain/provider_swap_repository';
import { AcceptSwap, acceptSwapToken } from './domain/use_cases/accept_swap';
import { CreateProviderSwap, createProviderSwapToken } from './domain/use_cases/create_provider_swap';
import { ExecuteBridgeDeposit, executeBridgeDepositToken } from './domain/use_cases/execute_bridge_deposit';
import { GenerateSwapProposal, generateSwapProposalToken } from './domain/use_cases/generate_swap_proposal';
import { GetProviderQuotes, getProviderQuotesToken } from './domain/use_cases/get_provider_quotes';
import {
  GetProviderSwapStatus,
  getProviderSwapStatusToken,
} from './domain/use_cases/get_provider_swap_status';
import { GetSwapCurrencies, getSwapCurrenciesToken } from './domain/use_cases/get_swap_currencies';
import { GetSwapPairs, getSwapPairsToken } from './domain/use_cases/get_swap_pairs';
import { GetSwapPayoutAddress, getSwapPayoutAddressToken } from './domain/use_cases/get_swap_payout_address';
import { GetSwapProviders, getSwapProvidersToken } from './domain/use_cases/get_swap_providers';
import { GetSwapQuote, getSwapQuoteToken } from './domain/use_cases/get_swap_quote';
import { SwapHistoryBloc, swapHistoryBlocToken } from './presentation/history/swap_history_bloc';
import { UnifiedSwapBloc, unifiedSwapBlocToken } from './presentation/unified_swap_bloc';

/** Swaps within Zano. */
export function initSwapDependencies(): void {
  const { clock, http } = sl.get(deviceToken);
  // A function, not a value: the token is registered only below, and a lookup here would come too
  // early. Each use case asks for the repository when it is built, and gets the one shared
  // instance.
  const repository = () => sl.get(swapRepositoryToken);
  sl.registerLazySingleton(
    swapRepositoryToken,
    () =>
      new SwapRepositoryImpl({
        client: new SwapQuoteClient(http, Env.tdSwapServerUrl),
        swaps: sl.get(zanoSwapOpsToken),
        engine: sl.get(walletEngineOpsToken),
        clock,
      }),
  );
  sl.registerLazySingleton(getSwapPairsToken, () => new GetSwapPairs(repository()));
  sl.registerLazySingleton(getSwapQuoteToken, () => new GetSwapQuote(repository()));
  // Gets the same device clock as the repository, so both judge a quote's age by one time.
  sl.registerLazySingleton(generateSwapProposalToken, () => new GenerateSwapProposal(repository(), clock));
  sl.registerLazySingleton(acceptSwapToken, () => new AcceptSwap(repository()));
}

/** Swaps across chains. */
export function initProviderSwapDependencies(): void {
  const { clock, http } = sl.get(deviceToken);
  const repository = () => sl.get(providerSwapRepositoryToken);
  // `registerOnce` is given the function itself, so several features can ask for the same set-up
  // without registering its tokens twice.
  sl.registerOnce(initSwapHistory);
  // Registers `bridgeSwapsToken`, which the composite repository below needs, and the deposit use
  // case that the swap form needs.
  sl.registerOnce(initDollarBridge);
  sl.registerLazySingleton(providerSwapRepositoryToken, () => {
    const proxyUrl = Env.zaruziApiUrl;
    // The endpoint and the client have to get the same URL; a change to one alone would make them
    // disagree.
    const client = new SwapProxyClient(http, proxyUrl, new SwapApiEndpoint(proxyUrl));
    // Puts the proxy's providers and the dollar bridge behind one repository, so the use cases
    // below need not know which of the two answers.
    return new CompositeProviderSwapRepository(
      new ProviderSwapRepositoryImpl(client, clock),
      sl.get(bridgeSwapsToken),
    );
  });
  sl.registerLazySingleton(getSwapProvidersToken, () => new GetSwapProviders(repository()));
  sl.registerLazySingleton(getProviderQuotesToken, () => new GetProviderQuotes(repository()));
  sl.registerLazySingleton(getSwapCurrenciesToken, () => new GetSwapCurrencies(repository()));
  sl.registerLazySingleton(createProviderSwapToken, () => new CreateProviderSwap(repository()));
  sl.registerLazySingleton(getProviderSwapStatusToken, () => new GetProviderSwapStatus(repository()));
  // A factory, unlike its neighbours: the use case keeps the wallet it is given, so a singleton
  // would go on answering with the first wallet's address after another had been opened.
  sl.registerFactory(getSwapPayoutAddressToken, () => new GetSwapPayoutAddress(sl.get(walletBaseToken)));
}

/** The state holders of the swap screens. Both keep to the profile in which they are made. */
export function initSwapScreens(): void {
  sl.registerOnce(initTransfers);
  sl.registerOnce(initContactsDependencies);
  // Both sets of use cases have to be there, because the swap form looks up the native and the
  // provider ones together when it is made.
  sl.registerOnce(initSwapDependencies);
  sl.registerOnce(initProviderSwapDependencies);
  // The wallet id given to the lookup reaches `createUnifiedSwap` as its argument.
  sl.registerFactory(unifiedSwapBlocToken, createUnifiedSwap);
  sl.registerFactory(
    swapHistoryBlocToken,
    () =>
      new SwapHistoryBloc({
        history: historyOfLoadedProfile(sl.get(profilePreferencesToken), sl.get(activeProfileToken)),
        registry: sl.get(walletRegistryToken),
        sessions: sl.get(walletSessionManagerToken),
        getStatus: sl.get(getProviderSwapStatusToken),
        getProviders: sl.get(getSwapProvidersToken),
        clock: sl.get(deviceToken).clock,
      }),
  );
}

function createUnifiedSwap(walletId: string): UnifiedSwapBloc {
  // Ties the screen to `walletId` and to the wallet registered at this moment. The same session
  // goes to the holder and to its payment, and a second `ScreenSession` would separate the two.
  // `getPayoutAddress` below comes from a factory, so it too is bound to the wallet registered
  // now.
  const session = new ScreenSession(walletId, sl.get(walletBaseToken), sl.get(walletSessionManagerToken));
  return new UnifiedSwapBloc({
    session,
    payment: sl.get(paymentToken, session),
    preferences: sl.get(preferencesToken),
    history: historyOfLoadedProfile(sl.get(profilePreferencesToken), sl.get(activeProfileToken)),
    clock: sl.get(deviceToken).clock,
    connectivity: sl.get(deviceToken).connectivity,
    prices: sl.get(priceServiceToken),
    getBalances: sl.get(getBalancesToken),
    getPayoutAddress: sl.get(getSwapPayoutAddressToken),
    getProviders: sl.get(getSwapProvidersToken),
    getCurrencies: sl.get(getSwapCurrenciesToken),
    getProviderQuotes: sl.get(getProviderQuotesToken),
    getSwapPairs: sl.get(getSwapPairsToken),
    getSwapQuote: sl.get(getSwapQuoteToken),
    generateProposal: sl.get(generateSwapProposalToken),
    acceptSwap: sl.get(acceptSwapToken),
    createOrder: sl.get(createProviderSwapToken),
    getStatus: sl.get(getProviderSwapStatusToken),
    buildTransfer: sl.get(buildTransferToken),
    submitTransfer: sl.get(submitTransferToken),
    executeDeposit: sl.get(executeBridgeDepositToken),
  });
}

/** All ask the session which wallet is open at the moment, and a deposit goes from the one in which it was confirmed. */
function initDollarBridge(): void {
  const { clock, http } = sl.get(deviceToken);
  const client = new TindralDollarBridgeClient(http, Env.tdSwapServerUrl);
  // Asked on each use and not stored, since this set-up runs once while the open wallet can
  // change.
  const openWallet = () => sl.get(walletSessionManagerToken).wallet;
  // One Tron service does both jobs: the repository estimates with it and the use case deposits
  // with it.
  const tron = new TindralSwapTronDepositService(client, { clock, openWallet });
  sl.registerLazySingleton(
    bridgeSwapsToken,
    () =>
      new TindralDollarBridgeRepository(client, {
        clock,
        openWallet,
        // The arrow function keeps the call on `tron`; the bare method would lose its `this`.
        estimateTronDeposit: (amount) => tron.estimate(amount),
      }),
  );
  // Has to be a singleton: the deposits under way are kept in the instance, and a second instance
  // would not see that the first is already paying. The Ethereum service also receives pairs
  // without a route.
  sl.registerLazySingleton(
    executeBridgeDepositToken,
    () => new ExecuteBridgeDeposit({ ethereum: new TindralSwapDepositService(client, clock), tron }),
  );
}
