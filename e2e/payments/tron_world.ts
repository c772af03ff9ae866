/*
 * Sets up a local Tron chain and returns the handles with which a payment run funds wallets,
 * builds payments, mines and compares balances. The chain, the clock and the node are shared by
 * them all. Troubles change how the node answers a broadcast, while balances are read from the
 * chain itself and so don't depend on those answers.
 */
import { unusedTronAddress } from '#/core/address/codecs/unused_tron_address';
import { erc20BalanceOfCallData } from '#/core/wallet/accounts/erc20_call_data';
import { trx } from '#/core/wallet/tron/stage_tron_transfer';
import { oneTrx, startTronWorld, usdt } from '#/core/wallet/tron/testing/tron_world';
import type { TronWallet } from '#/core/wallet/tron/tron_wallet';
import { evmAddress } from '../../practice/tron/tron_address_texts';
import { illNode } from './ill_node';
import { amountOf, type PaymentWorld } from './payment_world';

const send = '/wallet/broadcasthex';
const blockMs = 3_000;
const refusal = { code: 'TAPOS_ERROR', message: '4f4b' };

export async function startTronPayments(): Promise<PaymentWorld<TronWallet>> {
  const world = await startTronWorld();
  const { chain, clock, node } = world;
  const asked = [
    send,
    send,
    send,
    '/wallet/gettransactionfrompending',
    '/wallet/gettransactionbyid',
    '/wallet/gettransactioninfobyid',
    '/wallet/getnowblock',
  ];
  const { cure, loseAnswersTo, troubles } = illNode(node, asked);
  // Sums the USDT units and the TRX balance, so that one number covers payments in either asset.
  // The token part asks the contract for its balance at the latest block.
  const has = async (owner: string) => {
    const call = { to: evmAddress(usdt.contract ?? ''), data: erc20BalanceOfCallData(evmAddress(owner)) };
    const tokens = BigInt(String(await chain.call('eth_call', call, 'latest')));
    return tokens + (await chain.balanceOf(owner));
  };
  // Calling it changes nothing yet: it returns the trouble. Once that is started, the handler
  // gives back `value` without looking at the transaction, so the broadcast goes no further.
  const answer = (value: unknown) => () => {
    node.methods[send] = () => value;
  };
  return {
    chain,
    clock,
    amount: 2n * oneTrx,
    finalAfter: 130,
    walletAt: world.walletAt,
    async fund(wallet) {
      const address = await wallet.getAddress();
      chain.pay(address, 5_000n * oneTrx);
      // `amount` is 2,000,000 units for either asset, so these tokens cover 500 payments of that
      // size.
      chain.mint(usdt.contract ?? '', address, 1_000_000_000n);
    },
    kill: world.killApp,
    sync: (wallet) => wallet.syncNow(),
    async mine(blocks) {
      await chain.mine(blocks);
      // Time follows the blocks, 3 seconds for each: 130 blocks move the clock by 390 seconds.
      clock.advance(blockMs * blocks);
    },
    payee: async () => unusedTronAddress(),
    build: (wallet, destination, amount, terms) =>
      wallet.buildRatePricedTransfer({
        ...amountOf(amount),
        ...terms,
        asset: destination.charCodeAt(20) % 3 === 0 ? usdt : trx,
        destination,
      }),
    received: has,
    held: async (wallet) => has(await wallet.getAddress()),
    loseAnswers: () => loseAnswersTo(send),
    troubles: [
      ...troubles,
      ['a node that is busy', answer({ code: 'SERVER_BUSY', message: '62757379' })],
      ['a refusal', answer(refusal)],
      [
        'a false refusal',
        () => {
          // Spread over the present faults, so that those of other paths stay.
          node.faults = { ...node.faults, [send]: { lie: refusal } };
        },
      ],
      ['an answer that says nothing', answer({})],
    ],
    heal: async () => cure(),
  };
}
