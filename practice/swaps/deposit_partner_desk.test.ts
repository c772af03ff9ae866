/*
 * Pays several deposits to the addresses of one registered Zano address and counts what arrives
 * there in tdUSD. The Bitcoin and Ethereum chains are handed to the swap server directly, while
 * the Zano ledger is reached through the folder that the server follows.
 */
import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { Ledger as ZanoLedger } from '../../host/engines/zano/ledger';
import { ledgerPath } from '../../host/engines/zano/ledger_path';
import { createAppPaths } from '../../host/storage/app_paths';
import { LocalChain } from '../bitcoin/local_chain/local_chain';
import { startEthereum } from '../ethereum/start_ethereum';
import { ZanoPayer } from '../zano/zano_payer';
import { startSwaps } from './start_swaps';
import { unheldAddress } from './unheld_address';

test('each deposit is paid out once, coins and tokens, but for the smallest', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'wallet-deposits-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  await mkdir(join(folder, 'support'));
  const zano = new ZanoLedger(createAppPaths(folder).resolve(ledgerPath));
  const bitcoin = new LocalChain();
  const { chain: ethereum } = await startEthereum();
  const { swaps } = await startSwaps({ bitcoin, ethereum });
  swaps.follow(folder);
  const payee = unheldAddress('ZANO');
  const register = async () => {
    const body = JSON.stringify({ zano_address: payee });
    return (await fetch(`${swaps.url}/partner/users`, { method: 'POST', body })).json();
  };
  const { addresses } = await register();
  // Registering again must return the same addresses, or earlier deposits would lose their owner.
  expect((await register()).addresses).toEqual(addresses);

  // Dollars to the smallest units of bitcoin: at a price of 50000, 100 dollars are 200000 units.
  const dollars = (amount: number) =>
    BigInt(Math.round((amount * 1e8) / (swaps.prices.dollars.get('BTC') ?? 1)));
  // Three payments to one address, each of which must become a swap of its own. The last lies
  // below the least deposit.
  bitcoin.pay(addresses.BTC, dollars(100));
  bitcoin.pay(addresses.BTC, dollars(200));
  bitcoin.pay(addresses.BTC, dollars(1));
  await ethereum.mint(VerifiedAssets.usdtOnEthereum.contract ?? '', addresses.USDT_ETH, 50_000_000n);
  for (let step = 0; step < 7; step += 1) {
    bitcoin.mine();
    await ethereum.mine();
    zano.mine();
    await swaps.advance();
  }
  const received = await new ZanoPayer(zano).received(payee);
  // The fee is 2.75 percent: 100 becomes 97.25, 200 becomes 194.5 and 50 becomes 48.625, each
  // rounded here. The single dollar brings nothing.
  expect(
    received.map(({ amount }) => Math.round(Number(amount) / 10 ** VerifiedAssets.tdUsd.decimals)),
  ).toEqual([97, 195, 49]);
  // The answer to a registration also lists the swaps so far.
  const { swaps: told } = await register();
  expect(told.map(({ status }: { status: string }) => status).toSorted()).toEqual([
    'completed',
    'completed',
    'completed',
    'failed',
  ]);
});
