/*
 * Plays whole swaps through the app's real bridge client against a practice server, with a local
 * Zano ledger and local chains on the other side. Each test starts just the chains it needs, gets
 * an address or contract from the bridge, pays there, then mines and advances until the money
 * comes out. The order matters: a payment counts once it is in a block, and the server moves when
 * it is told to. Expected amounts are exact, so a change to fees or rounding shows up here.
 */
import { randomUUID } from 'node:crypto';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { bridgeAffiliate } from '#/config/deployment';
import { tronAddressBytes, tronAddressOf } from '#/core/address/codecs/tron_address';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { JsonObject } from '#/core/utils/json_object';
import { erc20ApproveCallData } from '#/core/wallet/accounts/erc20_call_data';
import {
  depositPayloadJson,
  encryptBridgeEnvelope,
  parseRsaSpkiPublicKey,
} from '#/features/swap/data/bridge/bridge_deposit_envelope';
import { depositCallData } from '#/features/swap/data/bridge/ethereum/ethereum_router_calls';
import { TindralDollarBridgeClient } from '#/features/swap/data/bridge/tindral_dollar_bridge_client';
import { tronDepositData } from '#/features/swap/data/bridge/tron/tron_router_calls';
import { TindralDollarBridge } from '#/features/swap/domain/bridge/tindral_dollar_bridge';
import { Ledger } from '../../../host/engines/zano/ledger';
import { ledgerPath } from '../../../host/engines/zano/ledger_path';
import { type PracticeHost, startPracticeHost } from '../../../host/engines/zano/testing/practice_host';
import { createAppPaths } from '../../../host/storage/app_paths';
import { LocalChain } from '../../bitcoin/local_chain/local_chain';
import { startEthereum } from '../../ethereum/start_ethereum';
import { startTron } from '../../tron/start_tron';
import { startSwaps } from '../start_swaps';
import type { SwapServer } from '../swap_server';
import type { PayingChains } from '../swap_side';
import { unheldAddress } from '../unheld_address';

const { tdUsd, usdcOnEthereum, usdtOnTron } = VerifiedAssets;
const ether = CuratedSwapAssets.defaultFor(CoinType.ethereum);
/**
 * Sent along with a question, the affiliate's address makes the bridge take its share of 0.4 %
 * besides its own fee of 0.2 %.
 */
const share = { affiliateAddress: bridgeAffiliate.id, affiliateFee: bridgeAffiliate.fee };
/**
 * A route names the token to pay out by its contract, whereas a question for an estimate names it
 * by its ticker.
 */
const toUsdc = {
  ...share,
  destinationChain: 'ETHEREUM',
  destinationAsset: usdcOnEthereum.contract ?? '',
  sourceAsset: tdUsd.id,
};

let host: PracticeHost;
let wallet: Awaited<ReturnType<PracticeHost['createWallet']>>;
let swaps: SwapServer;
let bridge: TindralDollarBridgeClient;
let ledger: Ledger;
// Every test gets a fresh host and wallet, so balances start at 500 tdUSD, which is 5_000_000 in
// atomic units of 4 places. The ZANO is there for the network fees.
beforeEach(async () => {
  host = await startPracticeHost();
  onTestFinished(() => host.stop());
  wallet = await host.createWallet('alice');
  await host.fund(wallet.address, '1', 'ZANO');
  await host.fund(wallet.address, '500', 'tdUSD');
  ledger = new Ledger(createAppPaths(host.dataFolder).resolve(ledgerPath));
});

/**
 * The server has to follow this host's data folder to see the wallet's payments. Call it once per
 * test, before the bridge client is used.
 */
async function start(chains: PayingChains) {
  ({ swaps } = await startSwaps(chains));
  swaps.follow(host.dataFolder);
  bridge = new TindralDollarBridgeClient(host.http, swaps.url);
}

/**
 * Takes atomic units of tdUSD: 1_000_000 is 100 tdUSD. It mines a block before it returns, so the
 * payment is already on the chain when the server next advances.
 */
async function payFromWallet(address: string, amount: number): Promise<string> {
  const { tx_hash } = await wallet.engine.invoke('transfer', {
    destinations: [{ address, amount, asset_id: tdUsd.id }],
    fee: 10_000_000_000,
    mixin: 15,
    comment: '',
    hide_receiver: true,
  });
  await ledger.mine();
  return tx_hash;
}

/**
 * The wallet's total in atomic units, or undefined if it lists no tdUSD.
 */
const dollars = async () =>
  (await wallet.engine.ask('getWalletInfo')).wi.balances
    .filter(({ asset_info }) => asset_info.ticker === 'tdUSD')
    .map(({ total }) => BigInt(total))[0];

/**
 * An order passes through confirming, exchanging and sending before it succeeds, so one round
 * isn't enough for a payout.
 */
async function advance(steps = 4) {
  for (let step = 0; step < steps; step += 1) {
    await swaps.advance();
  }
}

test('tdUSD that comes by a route leaves as USDC, and sessions tell what the chains have', async () => {
  const { chain: ethereum } = await startEthereum();
  await start({ ethereum });
  const payee = unheldAddress('ETH');
  const { integratedAddress, paymentId } = await bridge.initiateSwapRoute({
    ...toUsdc,
    destinationAccount: payee,
  });
  const sessions = () => bridge.fetchRouteSessions(String(paymentId), null);
  expect(await sessions()).toEqual({ swapSessions: [] });

  const depositTxId = await payFromWallet(String(integratedAddress), 1_000_000);
  await advance();
  expect(await sessions()).toEqual({ swapSessions: [{ id: 1, depositTxId }] });
  await ethereum.mine();
  const [payout] = await ethereum.received(payee);
  // 100 tdUSD less 0.2 % is 99.8, and less 0.4 % of that 99.4008, here in the 6 places of USDC.
  expect(payout).toMatchObject({ contract: usdcOnEthereum.contract?.toLowerCase(), amount: 99_400_800n });
  // The two amounts differ in scale: the deposit has 4 places, so 1000000 is 100 tdUSD, and the
  // delivery has 6.
  expect(await bridge.fetchSwapSession(depositTxId)).toEqual({
    status: 3,
    counterChainTxId: payout?.txId,
    destinationChain: 'ETHEREUM',
    depositAmount: '1000000',
    deliveredAmount: '99400800',
  });
});

test('an exact payout costs what was said; what the bridge sends back is the payer’s again', async () => {
  const { chain: ethereum } = await startEthereum();
  await start({ ethereum });
  const payee = unheldAddress('ETH');
  const question = {
    inputAsset: 'TDUSD',
    inputNetwork: 'ZANO',
    outputNetwork: 'ETHEREUM',
    outputAsset: 'USDC',
  };
  // The fees are undone in reverse and rounded up: 25 / 0.996 is about 25.1004, and that / 0.998
  // about 25.1507, which becomes 25.1508 in the 4 places of tdUSD. The output goes out as a number
  // here and as a text in the route; both must cost the same.
  const estimate = await bridge.fetchFeeEstimate({ ...question, ...share, outputAmount: 25 });
  const exact = { ...toUsdc, destinationAccount: payee, destinationAmount: '25' };
  const route = await bridge.initiateSwapRoute(exact);
  expect(estimate).toMatchObject({ exactOutput: true, inputAmount: '25.1508', estimatedOutput: '25' });
  expect(route).toMatchObject({ sourceAmount: '25.1508', destinationAmount: '25' });
  await payFromWallet(String(route.integratedAddress), 251_508);
  await advance();
  await ethereum.mine();
  expect((await ethereum.received(payee)).map(({ amount }) => amount)).toEqual([25_000_000n]);

  swaps.fate = 'refunds';
  const other = await bridge.initiateSwapRoute(exact);
  await ledger.mine(10);
  // Read after the first swap is over and before the second payment, so that it shows what the
  // refund must restore.
  const before = await dollars();
  const depositTxId = await payFromWallet(String(other.integratedAddress), 251_508);
  await advance();
  // Refunded is -2. Nothing was paid on Ethereum, so there is no transaction to name.
  expect(await bridge.fetchSwapSession(depositTxId)).toMatchObject({ status: -2, counterChainTxId: '' });
  await ledger.mine();
  // The network fee was paid in ZANO and doesn't show in this balance, which is why it can match
  // exactly.
  expect(await dollars()).toBe(before);
});

test('bitcoins become tdUSD, and a lost answer leaves nothing but an unused address', async () => {
  const bitcoin = new LocalChain();
  await start({ bitcoin });
  // The fault is cleared before the next attempt, which then asks for an address anew.
  swaps.faults = { 'bridge/deposit-address': { losesAnswer: true } };
  await expect(bridge.createCoinDepositAddress('btc', wallet.address)).rejects.toThrow();
  swaps.faults = {};
  const { address } = await bridge.createCoinDepositAddress('btc', wallet.address);
  const ask = () => bridge.fetchCoinDeposit('btc', String(address));
  expect(await ask()).toMatchObject({ status: 'WAITING', zanoAddress: wallet.address, settlements: [] });

  const txid = bitcoin.pay(String(address), 1_000_000n);
  await advance();
  // Not mined yet, so the deposit is seen but has no settlement. 1_000_000 satoshis are 0.01
  // bitcoin.
  expect(await ask()).toMatchObject({ status: 'SEEN', txid, receivedBtc: '0.01' });
  bitcoin.mine();
  await advance();
  const { settlements } = await ask();
  // The default is evaluated just when the list is empty, and fails the test there.
  const [{ swapUuid } = expect.fail()] = settlements as readonly { readonly swapUuid: string }[];
  const settlement = await bridge.fetchDepositSettlement(swapUuid);
  // 998 is 1000 less the fee of 0.2 %. Coins that come in cost no share, so the 0.4 % isn't taken.
  expect(settlement).toMatchObject({ status: 3, asset: 'TDUSD', amount: '998' });
  await ledger.mine();
  expect(await dollars()).toBe(5_000_000n + 9_980_000n);
  await ledger.height();
  expect(ledger.transactions.has(String(settlement.zanoTxid))).toBe(true);
});

const hexOf = (data: Uint8Array) => `0x${Buffer.from(data).toString('hex')}`;

/**
 * Encrypts the note with the bridge's public key, as the app does for its deposits. The tests vary
 * the address to be paid and the uuid, by which the settlement is asked for later; the other
 * fields stay blank or fixed. The source chain says Ethereum even when the Tron test uses it.
 */
async function sealedNote({ rsaPublicKey }: JsonObject, zanoAddress: string, uuid: string) {
  const note = depositPayloadJson({
    uuid,
    ethAccount: '',
    zanoAddress,
    destinationAsset: null,
    depositAsset: '',
    amountUsdt: 0n,
    minDaiOut: 0n,
    sourceChain: 'ETHEREUM',
    tronAccount: null,
    ts: 0,
    destinationAmount: null,
    exactQuote: null,
  });
  return encryptBridgeEnvelope(note, parseRsaSpkiPublicKey(String(rsaPublicKey)));
}

test('ether in the contract is paid out to the address in the sealed note', async () => {
  const { chain: ethereum } = await startEthereum();
  await start({ ethereum });
  const data = await bridge.fetchApplicationData();
  const uuid = randomUUID();
  // A tenth of an ether, for at least 395 USDC in 6 places. The deadline is in seconds and lies
  // far ahead.
  const deposit = depositCallData({
    route: TindralDollarBridge.depositRouteOf(ether) ?? expect.fail(),
    amount: 10n ** 17n,
    minUsdcOut: 395_000_000n,
    minDaiOut: 0n,
    beneficiary: unheldAddress('ETH'),
    envelope: await sealedNote(data, wallet.address, uuid),
    deadline: 10n ** 12n,
  });
  // The value sent along is the same amount that the call data names.
  await ethereum.send(String(data.routerContractV2), 10n ** 17n, deposit);
  // Just a status: a described order would have a transaction, an asset and an amount too. So the
  // bridge doesn't know this deposit until it is mined.
  expect(await bridge.fetchDepositSettlement(uuid)).toEqual({ status: 0 });
  await ethereum.mine();
  await advance();
  // This fits 400 dollars for the ether: less 0.2 % is 399.2, and less 0.4 % of that 397.6032.
  const settlement = { status: 3, asset: 'TDUSD', amount: '397.6032' };
  expect(await bridge.fetchDepositSettlement(uuid)).toMatchObject(settlement);
  await ledger.mine();
  expect(await dollars()).toBe(5_000_000n + 3_976_032n);
});

test('so is USDT in the contract on Tron, once it is open', async () => {
  const { chain: tron } = await startTron();
  await start({ tron });
  const router = swaps.settings.BRIDGE_TRON_ROUTER ?? '';
  const usdt = usdtOnTron.contract ?? '';
  const stranger = tronAddressOf(new Uint8Array(20).fill(0x5a));
  // A Tron address has a network byte in front of the 20 bytes that a contract call takes, so it
  // is cut off.
  const routerOnEvm = hexOf(tronAddressBytes(router).subarray(1));
  const data = await bridge.fetchApplicationData();
  // The steps build on each other: the payer needs the USDT first, then allows the router to draw
  // it, then calls the router with 5 TRX, the fee that the contract's state holds. Each call uses
  // a new uuid, so an earlier attempt can't pass for the later one.
  const pay = async (uuid: string) => {
    const envelope = await sealedNote(data, wallet.address, uuid);
    const deposit = tronDepositData({ amount: 100_000_000n, minAmount: 99_000_000n, envelope });
    tron.mint(usdt, stranger, 100_000_000n);
    tron.send(usdt, 0n, erc20ApproveCallData(100_000_000n, routerOnEvm));
    tron.send(router, 5_000_000n, deposit);
    await tron.mine();
    await advance();
    return bridge.fetchDepositSettlement(uuid);
  };
  // Changing the state alters just the values kept here. The contract gets them at the next
  // advance, so that has to come before the payment.
  const { tron: contract } = swaps.bridge.contractDeposits.contracts;
  Object.assign(contract?.state ?? {}, { paused: 1n });
  await swaps.advance();
  // The paused contract takes no deposit, so the bridge still knows nothing of this uuid.
  expect(await pay(randomUUID())).toEqual({ status: 0 });
  Object.assign(contract?.state ?? {}, { paused: 0n });
  await swaps.advance();
  expect(await pay(randomUUID())).toMatchObject({ status: 3, amount: '99.4008' });
});
