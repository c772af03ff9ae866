/*
 * Drives real wallet code on seven chains through whole swaps: quote, order, deposit, status and
 * payout. `startProviders` connects a proxy client and its repository to a practice swap service,
 * and each order it opens comes back with closures that pay it and ask for its status. Nothing
 * moves by itself here: a test mines blocks and calls `swaps.advance()`, then reads the status and
 * both wallets' histories. The last test takes the bridge's client and repository in place of the
 * proxy's, with the same cycle of paying, mining and asking.
 */
import { expect, test } from 'vitest';
import type { Result } from '#/core/error/result';
import { BuildTransfer } from '#/core/payments/build_transfer';
import { swapPayoutAddressOf } from '#/core/registry/swap_payout_address_of';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import { startKillableApp } from '#/core/wallet/testing/killable_app';
import type { WalletEngineOps } from '#/core/wallet/wallet_capabilities';
import { FakeClock } from '#/platform/clock/fake_clock';
import { unlockConfirmations } from '../../../host/engines/zano/ledger';
import { startSwaps } from '../../../practice/swaps/start_swaps';
import type { PayingChains } from '../../../practice/swaps/swap_side';
import { TindralDollarBridgeRepository } from './data/bridge/repository/tindral_dollar_bridge_repository';
import { TindralDollarBridgeClient } from './data/bridge/tindral_dollar_bridge_client';
import { ProviderSwapRepositoryImpl } from './data/proxy/provider_swap_repository_impl';
import { SwapApiEndpoint } from './data/proxy/swap_api_endpoint';
import { SwapProxyClient } from './data/proxy/swap_proxy_client';
import { checkOrderDeposit } from './domain/orders/check_order_deposit';
import type { ProviderOrder } from './domain/orders/provider_order';
import { type PayingWallet, swappingWallets } from './testing/swapping_wallets';

/** For a busy machine. */
const patience = 60_000;
/**
 * `latest` moves the fake clock on by this many milliseconds before it asks. Nothing else in the
 * file moves that clock.
 */
const statusLifeMs = 15_000;

/** Each pays for the next one. */
const ring = ['bitcoin', 'ethereum', 'solana', 'bitcoinCash', 'zcash', 'tron', 'zano'] as const;

/**
 * `expect.fail` throws, so a failed result ends the test with the failure's own message and
 * callers get a plain `T`.
 */
function valueIn<T>(result: Result<T>): T {
  return result.ok ? result.value : expect.fail(`${result.failure.message}`);
}

/** What the wallet tells of one transaction. */
async function transferOf(wallet: WalletEngineOps, txId: string) {
  // Only a page of ten is searched. An id that isn't on it gives undefined, which the refund and
  // payout checks below count on.
  const { transfers } = await wallet.getTransfersPage({ limit: 10, offset: 0 });
  return transfers.find((transfer) => transfer.txId === txId);
}

/** Deposits what the order asks for. */
async function pay(wallet: PayingWallet, from: SwapAsset, order: ProviderOrder): Promise<string> {
  // The order's amount is paid, not the one that was reviewed. If the transfer can't be built,
  // `valueIn` ends the test before anything is submitted.
  const asset = swapFormattingAsset(from);
  const { amount, depositAddress: destination } = order;
  const transfer = new BuildTransfer().call({ coin: wallet.coin, asset, destination, amount: amount ?? 0n });
  return wallet.submitTransfer({ ...valueIn(transfer), assetId: asset.id });
}

/** The providers on these chains. `order` opens one that is worth 200 dollars, and `latest` asks for its status anew. */
async function startProviders(chains: PayingChains) {
  const { swaps } = await startSwaps(chains);
  const { services } = await startKillableApp();
  // One clock serves the repository and the deposit check, so both judge an order by the same
  // time.
  const clock = new FakeClock(Date.now());
  const proxy = new SwapProxyClient(services.http, swaps.url, new SwapApiEndpoint(swaps.url));
  const repository = new ProviderSwapRepositoryImpl(proxy, clock);
  return {
    swaps,
    async order(payer: PayingWallet, payee: PayingWallet) {
      const from = CuratedSwapAssets.defaultFor(payer.coin);
      const to = CuratedSwapAssets.defaultFor(payee.coin);
      // The same amount goes into the quote, the order and the deposit check. What the provider
      // changes on the way therefore shows up in `due`.
      const reviewed = swaps.prices.fromDollars(200, from);
      const quotes = await repository.getQuotes({ from, to, amount: reviewed, rateType: 'fixed' });
      // The first quote is the one used. An empty list leaves `quote` undefined, hence the
      // optional reads of it.
      const [quote] = valueIn(quotes);
      const order = valueIn(
        await repository.createOrder({
          from,
          to,
          provider: quote?.provider ?? '',
          amount: reviewed,
          withdrawalAddress: await swapPayoutAddressOf(payee),
          refundAddress: await swapPayoutAddressOf(payer),
        }),
      );
      const { id, provider } = order;
      return {
        order,
        quote,
        reviewed,
        due: checkOrderDeposit({ decimals: from.decimals, now: clock.now(), order, reviewed }),
        pay: () => pay(payer, from, order),
        async latest(depositHash: string) {
          clock.advance(statusLifeMs);
          return valueIn(await repository.getOrderStatus({ from, to, id, provider, depositHash }));
        },
      };
    },
  };
}

test(
  'each wallet pays into an order, and another gets the payout',
  async () => {
    // `Promise.all` keeps the order of `ring`, so the place of a wallet is also the place of its
    // chain's name.
    const wallets = await Promise.all(ring.map((name) => swappingWallets[name]()));
    const chains = Object.fromEntries(ring.map((name, place) => [name, wallets[place]?.chain]));
    const providers = await startProviders(chains);
    for (const [place, payer] of wallets.entries()) {
      // The ring closes by the remainder: with seven wallets, place 6 gives (6 + 1) % 7 = 0, so
      // Zano pays and Bitcoin gets the payout. The fallback is there for the type alone.
      const payee = wallets[(place + 1) % wallets.length] ?? payer;
      const swap = await providers.order(payer.wallet, payee.wallet);
      const { due, quote, reviewed: amount } = swap;
      expect(due).toEqual({ kind: 'send', amount });
      const txId = await swap.pay();
      // The payer's block comes before the service's step, so that the step can find the deposit
      // mined. Both are repeated until the status says success or the time is up.
      await expect
        .poll(
          async () => {
            await payer.mine();
            await providers.swaps.advance();
            return (await swap.latest(txId)).status;
          },
          { timeout: patience },
        )
        .toBe('success');
      // The poll mines on the payer's chain alone. The payout needs a block on its own chain
      // before the payee's history is read.
      await payee.mine();
      const done = await swap.latest(txId);
      expect(done).toMatchObject({ depositHash: txId, amount, amountTo: quote?.amountTo });
      expect(await transferOf(payer.wallet, txId)).toMatchObject({ amount, incoming: false });
      expect(await transferOf(payee.wallet, done.payoutHash)).toMatchObject({
        amount: done.amountTo,
        incoming: true,
      });
    }
  },
  patience,
);

test(
  'when orders go wrong, the wallets have what their last status says',
  async () => {
    const [payer, payee] = await Promise.all([swappingWallets.bitcoin(), swappingWallets.tron()]);
    const { order, swaps } = await startProviders({ bitcoin: payer.chain, tron: payee.chain });
    // Each fate that the service is told to deal out, with the status its order must end in. As
    // 'sticks' never gets to success, the loop below takes a fixed number of steps and doesn't
    // poll.
    const fates = {
      expires: 'refunded',
      refunds: 'refunded',
      paysShort: 'success',
      sticks: 'exchanging',
    } as const;
    for (const [fate, status] of Object.entries(fates)) {
      // Set before the order is opened, as it belongs to the service and not to one order.
      swaps.fate = fate as keyof typeof fates;
      const { latest, pay: deposit, quote, reviewed } = await order(payer.wallet, payee.wallet);
      // The service moves on while nothing has been paid, so the order expires first. The deposit
      // below then comes too late and has to be refunded.
      if (fate === 'expires') {
        await swaps.advance();
        expect(await latest('')).toMatchObject({ status: 'expired' });
      }
      const txId = await deposit();
      for (let step = 0; step < 6; step += 1) {
        await payer.mine();
        await swaps.advance();
      }
      // A refund lands on the payer's chain and a payout on the payee's, so both get a block.
      await Promise.all([payer.mine(), payee.mine()]);
      const { amountTo, payoutHash, ...done } = await latest(txId);
      expect(done, fate).toMatchObject({ status, depositHash: txId, amount: reviewed });
      // One hash is looked up in both wallets. A refund must be found by the payer, a payout by
      // the payee, and for 'exchanging' by neither.
      const [back, out] = [payer, payee].map(({ wallet }) => transferOf(wallet, payoutHash));
      expect((await back)?.amount, fate).toBe(status === 'refunded' ? reviewed : undefined);
      expect((await out)?.amount, fate).toBe(status === 'success' ? amountTo : undefined);
      // True just for 'paysShort', which succeeds with less than was quoted. The other fates must
      // give false, be it by their status or by a full payout.
      expect(status === 'success' && (amountTo ?? 0n) < (quote?.amountTo ?? 0n), fate).toBe(
        fate === 'paysShort',
      );
    }
    swaps.fate = 'asksMore';
    const { due, reviewed } = await order(payer.wallet, payee.wallet);
    // The service asks for a twentieth more: 1,000,000 reviewed becomes 1,050,000. The check has
    // to report the new amount, and nothing is paid.
    expect(due).toEqual({ kind: 'amountChanged', amount: (reviewed * 21n) / 20n });
  },
  patience,
);

test(
  'tdUSD of a wallet goes out over the bridge, and wallets of other chains get it',
  async () => {
    const payer = await swappingWallets.zano();
    const payees = await Promise.all([
      swappingWallets.ethereum(),
      swappingWallets.tron(),
      swappingWallets.bitcoin(),
    ]);
    const [ethereum, tron, bitcoin] = payees;
    const { swaps } = await startSwaps({
      zano: payer.chain,
      ethereum: ethereum.chain,
      tron: tron.chain,
      bitcoin: bitcoin.chain,
    });
    const { services } = await startKillableApp();
    const client = new TindralDollarBridgeClient(services.http, swaps.url);
    const bridge = new TindralDollarBridgeRepository(client, {
      clock: new FakeClock(Date.now()),
      openWallet: () => payer.wallet,
      // Every deposit in this test leaves the Zano wallet, so there is no Tron deposit to
      // estimate.
      estimateTronDeposit: async () => null,
    });
    const from = knownAsset('TDUSD:ZANO');
    const amount = 1_000_000n;
    // Ten deposits' worth is minted and three are spent, so the balance never runs short.
    await payer.chain.mint?.(from.assetId ?? '', await payer.wallet.getAddress(), 10n * amount);

    // Assets and `payees` are matched by place, so the two lists have to stay in the same order.
    for (const [place, to] of ['USDC:ETH', 'USDT:TRX', 'BTC:BTC'].map(knownAsset).entries()) {
      const { mine, wallet } = payees[place] ?? expect.fail();
      await payer.mine(unlockConfirmations); // The change of the last one, too.
      const order = await bridge.createOrder({
        from,
        to,
        amount,
        amountTo: null,
        withdrawalAddress: await wallet.getAddress(),
      });
      const txId = await pay(payer.wallet, from, order);
      // No deposit hash is handed over, unlike with the providers. The answer must name the
      // deposit by itself, which is checked once the poll is done.
      const latest = () => bridge.getOrderStatus({ from, to, provider: order.provider, id: order.id });
      await expect
        .poll(
          async () => {
            await payer.mine();
            await swaps.advance();
            return (await latest()).status;
          },
          { timeout: patience },
        )
        .toBe('success');
      await mine();
      const done = await latest();
      expect(done).toMatchObject({ depositHash: txId, amount, amountTo: order.amountTo });
      expect(await transferOf(payer.wallet, txId)).toMatchObject({ amount, incoming: false });
      expect(await transferOf(wallet, done.payoutHash)).toMatchObject({
        amount: done.amountTo,
        incoming: true,
      });
    }
  },
  patience,
);
