/*
 * Carries out whole swaps on local chains and compares the amounts named at each stage. The
 * chains, the ledger and the swap service have to run before the repository asks for a quote. Then
 * the order is created, its deposit address is paid, and mining alternates with the service's own
 * steps until the payout has arrived. At the end the payout on the receiving chain and the
 * reported status must both agree with the order.
 */
import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { SwapRoute } from '#/core/swaps/swap_route';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { TindralDollarBridgeRepository } from '#/features/swap/data/bridge/repository/tindral_dollar_bridge_repository';
import { TindralDollarBridgeClient } from '#/features/swap/data/bridge/tindral_dollar_bridge_client';
import { FakeClock } from '#/platform/clock/fake_clock';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { Ledger } from '../../../host/engines/zano/ledger';
import { ledgerPath } from '../../../host/engines/zano/ledger_path';
import { startLocalHost } from '../../../host/testing/local_host';
import { LocalChain } from '../../bitcoin/local_chain/local_chain';
import { startEthereum } from '../../ethereum/start_ethereum';
import { startTron } from '../../tron/start_tron';
import { ZanoPayer } from '../../zano/zano_payer';
import { startSwaps } from '../start_swaps';
import { swapSideOf } from '../swap_side';
import { unheldAddress } from '../unheld_address';

const dollars = 1_000_000n;

// Rows with `amount` fix what is sent and get a float quote; rows with `exact` fix what arrives
// and get a fixed one. Uneven sums such as 123_457n and 100_001n would reveal a stage that rounds
// differently from the others.
test.each([
  { from: 'TDUSD:ZANO', to: 'USDC:ETH', amount: dollars },
  { from: 'TDUSD:ZANO', to: 'DAI:ETH', amount: dollars },
  { from: 'TDUSD:ZANO', to: 'ETH:ETH', amount: dollars },
  { from: 'TDUSD:ZANO', to: 'USDT:TRX', amount: dollars },
  { from: 'TDUSD:ZANO', to: 'BTC:BTC', amount: dollars },
  { from: 'ZANO:ZANO', to: 'USDC:ETH', amount: 12_345_678_901_234n },
  { from: 'ZANO:ZANO', to: 'BTC:BTC', amount: 12_345_678_901_234n },
  { from: 'BTC:BTC', to: 'TDUSD:ZANO', amount: 123_457n },
  { from: 'TDUSD:ZANO', to: 'USDC:ETH', exact: 25_000_000n },
  { from: 'TDUSD:ZANO', to: 'USDT:TRX', exact: 25_500_000n },
  { from: 'TDUSD:ZANO', to: 'BTC:BTC', exact: 100_001n },
])('$from to $to: quote, order, chains and status name the same amounts', async (row) => {
  const { amount = 0n, exact = null, ...keys } = row;
  const folder = await mkdtemp(join(tmpdir(), 'wallet-swaps-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  await mkdir(join(folder, 'support'));
  const ledger = new Ledger(join(folder, ledgerPath));
  const bitcoin = new LocalChain();
  const [{ chain: ethereum }, { chain: tron }] = await Promise.all([startEthereum(), startTron()]);
  const { swaps } = await startSwaps({ bitcoin, ethereum, tron });
  swaps.follow(folder);
  const chains = { bitcoin, ethereum, tron, zano: new ZanoPayer(ledger) };
  const host = await startLocalHost();
  onTestFinished(() => host.stop());
  const http = hostHttpClients((await host.connect()).services.http);

  const sides = { from: knownAsset(keys.from), to: knownAsset(keys.to) };
  const repository = new TindralDollarBridgeRepository(new TindralDollarBridgeClient(http, swaps.url), {
    clock: new FakeClock(),
    // Only the coin is filled in, and the cast hides the rest: code that read another member of
    // this wallet would get undefined.
    openWallet: () => ({ coin: SwapRoute.walletCoinFor(sides.from) }) as WalletBase,
    estimateTronDeposit: async () => null,
  });
  const withdrawalAddress = unheldAddress(sides.to.network);
  // null picks the second branch, and so would an `exact` of 0n.
  const [quote] = await (exact
    ? repository.getReceiveQuotes({ ...sides, amountTo: exact, rateType: 'fixed' })
    : repository.getQuotes({ ...sides, amount, rateType: 'float' }));
  expect(quote).toMatchObject({ ok: true, error: null });
  // With `exact`, `amount` is just its default of 0n and the sum to send comes from the quote.
  const sent = quote?.amountFrom ?? amount;
  const order = await repository.createOrder({ ...sides, amount: sent, amountTo: exact, withdrawalAddress });
  expect([order.amount, order.amountTo]).toEqual([sent, exact ?? quote?.amountTo]);

  const { chain, contract } = swapSideOf(sides.from, chains);
  // Without a contract the asset is the chain's own coin and is paid directly. Tokens are minted
  // straight to the deposit address, so no sender has to own any beforehand.
  await (contract === null
    ? chain?.pay(order.depositAddress, sent)
    : chain?.mint?.(contract, order.depositAddress, sent));
  // Mining comes first in each round, so that the service finds the latest transfers in a block
  // before it takes its next step.
  for (let step = 0; step < 5; step += 1) {
    await Promise.all([bitcoin, ethereum, tron, ledger].map((one) => one.mine()));
    await swaps.advance();
  }
  // Puts into a block what the service sent in its last step, before the payout is looked up.
  await Promise.all([bitcoin, ethereum, tron, ledger].map((one) => one.mine()));
  const [payout] = (await swapSideOf(sides.to, chains).chain?.received(withdrawalAddress)) ?? [];
  const status = await repository.getOrderStatus({ ...sides, provider: order.provider, id: order.id });
  expect(status).toMatchObject({ status: 'success', payoutHash: payout?.txId, amount: sent });
  // Both are held against the order, so the chain and the status can't differ from each other
  // either.
  expect([payout?.amount, status.amountTo]).toEqual([order.amountTo, order.amountTo]);
});
