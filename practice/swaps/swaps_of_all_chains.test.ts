/*
 * Runs one real swap after another through the practice swap server, against local chains and real
 * ledgers. Deposits go onto the chain of the coin sent, mining and server steps alternate, and the
 * payout is then read back from the chain of the coin wanted. A second test holds the made-up
 * addresses against the wallet's own address rules, and the bridge's deposit addresses against its
 * own check. The chains, the ledgers and the server live for one test and share a temporary
 * folder.
 */
import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { addressRules } from '#/core/address/address_rules';
import { CoinType } from '#/core/coins/coin_type';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import type { WireCreateOrder, WireOrder } from '#/features/swap/data/proxy/swap_proxy_wire';
import { BridgeCoin } from '#/features/swap/domain/bridge/bridge_coin';
import { Ledger as ZanoLedger } from '../../host/engines/zano/ledger';
import { ledgerPath as zanoLedgerPath } from '../../host/engines/zano/ledger_path';
import { Ledger as ZcashLedger } from '../../host/engines/zcash/ledger';
import { ledgerPath as zcashLedgerPath } from '../../host/engines/zcash/ledger_path';
import { createAppPaths } from '../../host/storage/app_paths';
import { bitcoinCashRules } from '../bitcoin/local_chain/bitcoin_cash_rules';
import { LocalChain } from '../bitcoin/local_chain/local_chain';
import { startEthereum } from '../ethereum/start_ethereum';
import { startSolana } from '../solana/start_solana';
import { startTron } from '../tron/start_tron';
import { ZanoPayer } from '../zano/zano_payer';
import { ZcashPayer } from '../zcash/zcash_payer';
import { startSwaps } from './start_swaps';
import { swapSideOf } from './swap_side';
import { unheldAddress } from './unheld_address';

/** Each is paid, and the next one comes out of it. */
const ring = [
  'BTC:BTC',
  'USDT:ETH',
  'TRX:TRX',
  'USDC:SOL',
  'BCH:BCH',
  'ZEC:ZEC',
  'ETH:ETH',
  'USDT:TRX',
  'ZANO:ZANO',
];

// The list wraps around: USDT:ETH follows BTC:BTC, and the last entry, ZANO:ZANO, has no successor
// and so falls back to BTC:BTC. Nine swaps thus pay in and pay out each entry once.
test('deposits are seen and payouts land on every chain, coins and tokens', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'wallet-swaps-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  await mkdir(join(folder, 'support'));
  const paths = createAppPaths(folder);
  const zano = new ZanoLedger(paths.resolve(zanoLedgerPath));
  const zcash = new ZcashLedger(paths.resolve(zcashLedgerPath));
  const bitcoin = new LocalChain();
  const bitcoinCash = new LocalChain(bitcoinCashRules);
  const [{ chain: ethereum }, { chain: tron }, { chain: solana }] = await Promise.all([
    startEthereum(),
    startTron(),
    startSolana(),
  ]);
  const own = { bitcoin, bitcoinCash, ethereum, tron, solana };
  // The server gets only `own`. Zano and Zcash reach it through the folder it follows, so the
  // ledgers here must be opened on paths of that same folder.
  const chains = { ...own, zano: new ZanoPayer(zano), zcash: new ZcashPayer(zcash) };
  const mine = () => Promise.all([...Object.values(own), zano, zcash].map((chain) => chain.mine()));
  const { swaps } = await startSwaps(own);
  swaps.follow(folder);

  for (const [index, key] of ring.entries()) {
    const from = knownAsset(key);
    const to = knownAsset(ring[index + 1] ?? 'BTC:BTC');
    // The amount is 1,000 divided by the asset's price, so each swap has the same worth: at a
    // price of 100,000 it asks for 0.01. Both addresses are fresh, which lets the check below
    // expect a single payment.
    const wanted: WireCreateOrder = {
      provider: 'practice-steady',
      coinFrom: from.ticker,
      networkFrom: from.network,
      coinTo: to.ticker,
      networkTo: to.network,
      amount: `${1_000 / swaps.prices.of(from)}`,
      rateType: 'fixed',
      withdrawalAddress: unheldAddress(to.network),
      refundAddress: unheldAddress(from.network),
    };
    const answer = await fetch(`${swaps.url}/desktop/swap/create`, {
      method: 'POST',
      body: JSON.stringify(wanted),
    });
    const order: WireOrder = await answer.json();
    // Pays what the order asks for, which needn't be what was requested.
    const amount = decimalToAtomic(`${order.amount}`, from.decimals) ?? 0n;
    const { chain, contract } = swapSideOf(from, chains);
    // Coins are paid, while tokens have a contract and are minted straight to the deposit address.
    await (contract === null
      ? chain?.pay(order.depositAddress, amount)
      : chain?.mint?.(contract, order.depositAddress, amount));
    // A block has to hold the deposit before the server can see it, so mining comes first in each
    // round.
    for (let step = 0; step < 5; step += 1) {
      await mine();
      await swaps.advance();
    }
    // A payout sent in the last round still needs a block.
    await mine();
    const payouts = await swapSideOf(to, chains).chain?.received(wanted.withdrawalAddress);
    // An array has to match in length too, so a second payout would fail here.
    expect(payouts, `${from} to ${to}`).toMatchObject([
      { txId: swaps.latestOrder?.payout?.txId, amount: decimalToAtomic(`${order.amountTo}`, to.decimals) },
    ]);
  }
});

test('addresses of orders are what wallets take for one', async () => {
  for (const coin of CoinType.values) {
    const { canonical } = await addressRules[coin.name]();
    // Null means that the wallet's rules don't take the address.
    expect(canonical(unheldAddress(coin.ticker)), coin.name).not.toBeNull();
  }
  const { swaps } = await startSwaps({});
  for (const coin of BridgeCoin.values) {
    const answer = await fetch(`${swaps.url}/tindral-swap/${coin.path}/deposit-address`, {
      method: 'POST',
      body: '{"zanoAddress":"Zx"}',
    });
    const { payload } = await answer.json();
    // Coins without a deposit id in the answer are checked with an empty one.
    expect(await coin.isDepositFor(payload.address, coin.depositIdOf(payload) ?? ''), coin.label).toBe(true);
  }
});
