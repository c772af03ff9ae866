/*
 * Sets up a local Zano ledger with its engine and returns the handles with which a payment run
 * funds wallets, sends, mines and checks balances. Troubles are settings of the engine and the
 * node, handed to `configure`, and an empty set of them is the cure. Payments are submitted
 * through the wallet and then given the amount and the id that the run reads.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { zanoAssetId } from '#/core/assets/zano_asset_id';
import { orderedTransaction } from '#/core/payments/ordered_transaction';
import { ZanoSendOptions } from '#/core/wallet/chain_send_options';
import { oneZano, startZanoWorld } from '#/core/wallet/zano/testing/zano_world';
import type { ZanoFfiWallet } from '#/core/wallet/zano/zano_ffi_wallet';
import { ZanoPayer } from '../../practice/zano/zano_payer';
import type { PaymentWorld } from './payment_world';

const fee = oneZano / 100n;
const refused = { result: { outcome: 'refused', reason: 'the pool is full' } };

export async function startZanoPayments(): Promise<PaymentWorld<ZanoFfiWallet>> {
  const world = await startZanoWorld();
  const { clock, configure, ledger } = world;
  const set = (changed: Parameters<typeof configure>[0]) => () => configure(changed);
  // Merges with the settings in force when the trouble starts, while `set` passes on its own
  // alone. The merge is shallow: new `replies` displace the earlier `replies` as a whole, but
  // leave `lostAnswers` and `delays` alone.
  const add = (changed: Parameters<typeof configure>[0]) => () =>
    configure({ ...world.settings, ...changed });
  return {
    chain: new ZanoPayer(ledger),
    clock,
    amount: 1_000_000n,
    finalAfter: 11,
    walletAt: world.walletAt,
    // Forty separate outputs of one coin, so that several payments can be under way without
    // waiting for each other's change.
    fund: async (wallet) => world.fund(await wallet.getAddress(), ...Array(40).fill(oneZano)),
    kill: world.killApp,
    async sync(wallet) {
      await world.sync(wallet);
      await wait(5); // It follows its payments beside its polls.
    },
    async mine(blocks) {
      await ledger.mine(blocks);
      clock.advance(60_000 * blocks);
    },
    payee: async () => world.newAddress(),
    async build(wallet, destination, wanted, terms) {
      const balance = (await wallet.getBalances()).get(zanoAssetId);
      // The fee comes on top of the amount, so "all" leaves room for it: 40 unlocked coins give
      // 39.99. With no balance the result is below zero.
      const amount = wanted === 'all' ? (balance?.unlocked ?? 0n) - fee : wanted;
      const order = { ...terms, amount, assetId: zanoAssetId, comment: '', destination, fee };
      const transaction = orderedTransaction(() =>
        wallet.submitTransfer({ ...order, options: new ZanoSendOptions() }),
      );
      // The amount is fixed here, with "all" already worked out. The id is looked up at each read,
      // because it need not be known when the payment is ordered.
      return Object.defineProperties(transaction, {
        amount: { value: amount },
        id: { get: () => world.builtId(amount) },
      });
    },
    received: world.heldBy,
    held: async (wallet) => world.heldBy(await wallet.getAddress()),
    loseAnswers: set({ lostAnswers: { send_transaction: '' } }),
    troubles: [
      ['a lost answer', add({ lostAnswers: { send_transaction: '' } })],
      ['a false refusal', set({ lostAnswers: { send_transaction: refused } })],
      ['a refusal', set({ replies: { send_transaction: refused } })],
      ['an engine that fails to send', set({ replies: { send_transaction: '' } })],
      ['an engine that loses what it built', set({ lostAnswers: { build_transaction: '' } })],
      ['a node that loses transactions', set({ losesTransactions: true })],
      ['an engine that can tell nothing', add({ replies: { get_transaction_states: '' } })],
      ['an engine that is told nothing', add({ replies: { keep_transactions: '' } })],
      ['a slow engine', add({ delays: { build_transaction: 15, send_transaction: 30 } })],
      ['no network', set({ isOffline: true })],
      ['a cure', set({})],
      ['a cure', set({})],
    ],
    heal: async () => configure({}),
  };
}
