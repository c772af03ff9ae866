/*
 * Plays a whole swap within Zano: the app's quote client talks to the practice server, and a real
 * wallet engine signs the proposal. Each test gets its own host, funded wallet and server. The
 * path is always quote, proposal, acceptance, and then a look at the wallet's balances to see what
 * really moved.
 */
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { BroadcastUncertainException } from '#/core/error/transaction_errors';
import { SwapQuoteClient } from '#/features/swap/data/server/swap_quote_client';
import { type PracticeHost, startPracticeHost } from '../../host/engines/zano/testing/practice_host';
import { startSwaps } from './start_swaps';
import type { SwapServer } from './swap_server';

const { tdUsd, zano } = VerifiedAssets;
/**
 * In atomic units: 0.01 ZANO, as 2 ZANO are 2,000,000,000,000 below.
 */
const fee = 10_000_000_000;
const wanted = { userSendAsset: 'ZANO', userReceiveAsset: 'tdUSD', userSendAmount: '2' };

let host: PracticeHost;
let wallet: Awaited<ReturnType<PracticeHost['createWallet']>>;
let swaps: SwapServer;
let client: SwapQuoteClient;
// The order matters: the wallet needs a running host, and the server can follow the data folder
// only once the host has one.
beforeEach(async () => {
  host = await startPracticeHost();
  onTestFinished(() => host.stop());
  wallet = await host.createWallet('alice');
  await host.fund(wallet.address, '5', 'ZANO');
  ({ swaps } = await startSwaps({}));
  swaps.follow(host.dataFolder);
  client = new SwapQuoteClient(host.http, swaps.url);
});

/** What the wallet signs for an offer, or for other terms. */
async function propose(given: bigint, received: bigint): Promise<string> {
  // The wallet is the initiator, so what it receives stands under `to_initiator` and what it gives
  // goes to the finalizer, the server.
  const { hex_raw_proposal } = await wallet.engine.invoke('ionic_swap_generate_proposal', {
    proposal: {
      to_initiator: [{ asset_id: tdUsd.id, amount: Number(received) }],
      to_finalizer: [{ asset_id: zano.id, amount: Number(given) }],
      mixins: 15,
      fee_paid_by_a: fee,
      expiration_time: 0,
    },
    destination_address: swaps.zanoAddress,
  });
  return hex_raw_proposal;
}

const balances = async () =>
  Object.fromEntries(
    (await wallet.engine.ask('getWalletInfo')).wi.balances.map(({ asset_info, total }) => [
      asset_info.ticker,
      BigInt(total),
    ]),
  );

test('both sides move in one transaction, once for each offer and only on its terms', async () => {
  expect(await client.getPossibleSwaps()).toContainEqual({ assetName: 'ZANO', assetId: zano.id });
  const { id, toServerAmount, toUserAmount } = await client.fetchQuote(wanted);
  // 199,000 is 200,000 less 50 basis points, the fee of the desk.
  expect([toServerAmount, toUserAmount]).toEqual([2_000_000_000_000n, 199_000n]);

  // One atomic unit more than offered is enough for a refusal. The same offer is accepted right
  // after, so a refused proposal must not use it up.
  const greedy = await propose(toServerAmount, toUserAmount + 1n);
  await expect(client.acceptSwapOffer({ id, rawProposalHex: greedy })).rejects.toThrow(
    'not what was offered',
  );

  const rawProposalHex = await propose(toServerAmount, toUserAmount);
  const { txId } = await client.acceptSwapOffer({ id, rawProposalHex });
  const [swap] = (
    await wallet.engine.invoke('get_recent_txs_and_info', {
      offset: 0,
      count: 1,
      order: 'FROM_END_TO_BEGIN',
    })
  ).transfers;
  expect(swap?.tx_hash).toBe(txId);
  // Of 5 ZANO, 2 went to the server and 0.01 to the fee, which leaves 2.99. `toEqual` also rules
  // out further assets.
  expect(await balances()).toEqual({ ZANO: 2_990_000_000_000n, tdUSD: 199_000n });
  // An accepted offer is gone, so the same proposal can't be sent again.
  await expect(client.acceptSwapOffer({ id, rawProposalHex })).rejects.toThrow('no such offer');
});

test('when the answer gets lost the swap is done', async () => {
  const { id, toServerAmount, toUserAmount } = await client.fetchQuote(wanted);
  // The server does the swap but its answer doesn't arrive. The client must then report an
  // uncertain outcome, not a failure, since the balance below shows that the tokens came.
  swaps.faults = { 'accept-swap-offer': { losesAnswer: true } };
  const rawProposalHex = await propose(toServerAmount, toUserAmount);
  await expect(client.acceptSwapOffer({ id, rawProposalHex })).rejects.toThrow(BroadcastUncertainException);
  expect(await balances()).toMatchObject({ tdUSD: toUserAmount });
});
