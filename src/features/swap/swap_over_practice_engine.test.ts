/*
 * Runs a swap of ZANO for tdUSD from the quote to the changed balances, through the app's use
 * cases and real engines. Before each case a local host, the app and a second Zano wallet are
 * started; that wallet plays the swap server, and serve answers the app's requests with it. The
 * variables below are shared by the setup, serve and the test, and are set anew for each case.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Env } from '#/config/env';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import type { Result } from '#/core/error/result';
import { BroadcastUncertainFailure } from '#/core/error/transaction_errors';
import { createWalletToken } from '#/core/lifecycle/add/create_wallet';
import { CreateWalletParams } from '#/core/lifecycle/add/create_wallet_params';
import { newWalletIdentity } from '#/core/lifecycle/add/new_wallet_identity';
import { paymentToken } from '#/core/payments/payment';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { jsonMember } from '#/core/utils/json_member';
import { init } from '#/injection_container';
import { initPageServices } from '#/page_services';
import { HostEngines } from '#/platform/engines/host_engines';
import { createFakeDevice } from '#/platform/fake_device';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { FakeHttp } from '#/platform/http/fake_http';
import { HttpFailure } from '#/platform/http/http_client';
import { sl } from '#/toolkit/locator';
import { fundAddress } from '../../../host/engines/zano/fund_address';
import { ZanoCalls } from '../../../host/engines/zano/testing/zano_calls';
import { type LocalHost, startLocalHost } from '../../../host/testing/local_host';
import type { WireAcceptance, WireOffer } from './data/server/swap_server_wire';
import { SwapPair } from './domain/native/swap_pair';
import { acceptSwapToken } from './domain/use_cases/accept_swap';
import { generateSwapProposalToken } from './domain/use_cases/generate_swap_proposal';
import { getSwapQuoteToken } from './domain/use_cases/get_swap_quote';
import { initSwapDependencies } from './injection_container';

const { tdUsd, zano } = VerifiedAssets;
/**
 * In the smallest unit, with twelve decimals.
 */
const oneZano = 1_000_000_000_000n;
const patience = { timeout: 20_000 };

let host: LocalHost;
let server: ZanoCalls;
let serverAddress: string;
/**
 * When true, serve fails after the swap has been accepted: it happens, but the app isn't told.
 */
let answersGetLost: boolean;
beforeEach(async () => {
  answersGetLost = false;
  host = await startLocalHost();
  const link = await host.connect();
  const engines = new HostEngines(link);
  // The server's wallet is looked up when a request comes, not here, so it can be made further
  // below.
  const http = new FakeHttp(async ({ body, url }) => ({
    body: JSON.stringify({ status: 200, payload: await serve(new URL(url).pathname, body) }),
  }));
  await init(createFakeDevice({ engines, files: new HostFileSystem(link), http: http.clients }));
  sl.registerOnce(initPageServices);
  sl.registerOnce(initSwapDependencies);

  const engine = await engines.start('zano');
  server = new ZanoCalls((method, ...values) => engine.call(method, ...values));
  await server.call('init', '', '/support', 0);
  await server.call('generate', '/support/server', 'password');
  await server.startSync();
  serverAddress = (await server.ask('getWalletInfo')).wi.address;
  // The server pays in tdUSD, so it must own some before it can accept a proposal.
  await fundAddress(host.dataFolder, serverAddress, '100', 'tdUSD');
  // Possible only now, as the address is known once the server's wallet exists. The teardown loads
  // an empty environment, so it doesn't reach the next test.
  await Env.load(async () => `TD_SWAP_SERVER_ADDRESS=${serverAddress}`);
});
afterEach(async () => {
  // Locking comes first and its closes are awaited while the host still runs. The locator is reset
  // after that, since the session manager is taken from it.
  sl.get(walletSessionManagerToken).lock();
  await sl.get(walletSessionManagerToken).pendingCloses;
  await host.stop();
  sl.reset();
  await Env.load(async () => '');
});

/** Sells tdUSD for ZANO at two for one, as the swap server does. */
async function serve(path: string, body: string): Promise<unknown> {
  if (path === '/request-swap-offer') {
    // The user gives 1 ZANO, which is 1_000_000_000_000 units, and gets 20_000 units of tdUSD,
    // which is 2 with four decimals. The amounts are fixed whatever the request says, so the test
    // has to ask for exactly 1 ZANO.
    const offer: WireOffer = {
      id: 'offer',
      toServerAsset: zano.id,
      toServerAmountBigInt: `${oneZano}`,
      toUserAsset: tdUsd.id,
      toUserAmountBigInt: 20_000,
      expiryTime: Date.now() + 60_000,
    };
    return offer;
  }
  // Every other path is taken for an acceptance.
  const { rawProposalHex }: WireAcceptance = JSON.parse(body);
  const accepted = await server.invoke('ionic_swap_accept_proposal', { hex_raw_proposal: rawProposalHex });
  // This has to stay behind the accepting call. Thrown earlier, it would test a swap that never
  // took place.
  if (answersGetLost) {
    throw new HttpFailure('receiveTimeout', 'no answer');
  }
  return { tx_id: jsonMember(accepted, 'result_tx_id') };
}

async function openWallet() {
  const identity = newWalletIdentity(CoinType.zano, sl.get(walletRegistryToken), { now: () => 1 });
  await sl.get(createWalletToken).call(new CreateWalletParams({ ...identity, pin: '123456' }));
  const { wallet } = sl.get(walletSessionManagerToken);
  if (!wallet) {
    throw new Error('no wallet');
  }
  // The returned function asks the wallet again on each call, so it can be polled. An asset
  // without a balance counts as zero.
  await fundAddress(host.dataFolder, await wallet.getAddress(), '3', 'ZANO');
  await wallet.startSync();
  return async () => {
    const balances = await wallet.getBalances();
    return [zano, tdUsd].map(({ id }) => balances.get(id)?.total ?? 0n);
  };
}

/**
 * Unwraps a result. A failed or missing one throws, which ends the test at the step that went
 * wrong.
 */
function valueIn<T>(result: Result<T> | null): T {
  if (!result?.ok) {
    throw new Error(`${result?.failure.message}`);
  }
  return result.value;
}

test.each([false, true])('both sides change hands at once; the answer gets lost: %s', async (isLost) => {
  answersGetLost = isLost;
  const balances = await openWallet();
  // The wallet must have seen its 3 ZANO before it can offer one of them.
  await expect.poll(balances, patience).toEqual([3n * oneZano, 0n]);

  const pair = new SwapPair({ from: zano, to: tdUsd });
  const quote = valueIn(await sl.get(getSwapQuoteToken).call({ amount: oneZano, pair }));
  const proposal = valueIn(await sl.get(generateSwapProposalToken).call({ quote }));
  const accepted = await sl.get(acceptSwapToken).call({ payment: sl.get(paymentToken), proposal });
  // A lost answer must be told as uncertain, because the coins may have moved, as they have here.
  expect(accepted).toMatchObject(
    isLost ? { failure: expect.any(BroadcastUncertainFailure) } : { value: { txId: expect.any(String) } },
  );
  // The same in both cases: of 3 ZANO, 1 is sold and another 0.01 is gone, which leaves 1.99, and
  // 20_000 units of tdUSD have come in.
  await expect.poll(balances, patience).toEqual([2n * oneZano - 10_000_000_000n, 20_000n]);
});
