/*
 * Adapts the Ethereum test world to the shape that the payment runs expect, with ether and USDT
 * payments mixed. Reads of balances and waiting transactions go straight to the chain, so they
 * stay right while the node in front of it is ill. The troubles either spoil the node, which cure
 * can undo, or change the chain itself, which it can't.
 */
import { unusedEvmAddress } from '#/core/address/codecs/unused_evm_address';
import { erc20BalanceOfCallData } from '#/core/wallet/accounts/erc20_call_data';
import type { EvmWallet } from '#/core/wallet/evm/evm_wallet';
import { ether, oneEther, startEthereumWorld, usdt } from '#/core/wallet/evm/testing/ethereum_world';
import { RpcError } from '../../practice/servers/json_rpc';
import { illNode } from './ill_node';
import { amountOf, type PaymentWorld } from './payment_world';

const send = 'eth_sendRawTransaction';
const lookUps = ['eth_getTransactionReceipt', 'eth_getTransactionByHash'];

export async function startEthereumPayments(): Promise<PaymentWorld<EvmWallet>> {
  const world = await startEthereumWorld();
  const { chain, clock, node } = world;
  // Sending is listed three times among six entries, so half of the random faults hit it.
  const { cure, loseAnswersTo, troubles } = illNode(node, [
    send,
    send,
    send,
    ...lookUps,
    'eth_getTransactionCount',
  ]);
  // Adds token units and wei into one number. That is enough to compare before and after, as a
  // payment moves one asset by a known amount.
  const has = async (owner: string) => {
    const call = { to: usdt.contract, data: erc20BalanceOfCallData(owner) };
    const tokens = BigInt(String(await chain.call('eth_call', call, 'latest')));
    return tokens + (await chain.balanceOf(owner));
  };
  // Returns a trouble that replaces the send method. It refuses every payment from then on until
  // cure puts the usual methods back.
  const refuse = (reason: string) => () => {
    node.methods[send] = () => {
      throw new RpcError(-32000, reason);
    };
  };
  return {
    chain,
    clock,
    amount: 1_000_000n,
    finalAfter: 13,
    walletAt: world.walletAt,
    async fund(wallet) {
      const address = await wallet.getAddress();
      await chain.pay(address, oneEther);
      await chain.mint(usdt.contract ?? '', address, 1_000_000_000n);
    },
    kill: world.killApp,
    sync: (wallet) => wallet.syncNow(),
    async mine(blocks) {
      await chain.mine(blocks);
      // The clock keeps pace with the chain at 12 seconds a block, so three blocks advance it by
      // 36 seconds.
      clock.advance(12_000 * blocks);
    },
    payee: async () => unusedEvmAddress(),
    // The payee's last hex digit picks the asset, so building again for the same payee gives the
    // same one. An address ending in c is 12, divisible by 3, and gets USDT; one ending in d is 13
    // and gets ether.
    build: (wallet, destination, amount, terms) =>
      wallet.buildRatePricedTransfer({
        ...amountOf(amount),
        ...terms,
        asset: Number.parseInt(destination.slice(-1), 16) % 3 === 0 ? usdt : ether,
        destination,
        feeRate: 3,
      }),
    received: has,
    // The payee stands in its call, too, if it moves tokens.
    async isUnderWay(payee) {
      // The prefix is cut off because call data holds the address without it, and both sides are
      // lowercased since addresses may mix cases.
      const waiting = JSON.stringify(await chain.call('txpool_content')).toLowerCase();
      return waiting.includes(payee.slice(2).toLowerCase());
    },
    held: async (wallet) => has(await wallet.getAddress()),
    loseAnswers: () => loseAnswersTo(send),
    troubles: [
      ...troubles,
      [
        'another machine behind the same address, which has not heard of the latest payments',
        () => {
          // Only the look-ups forget; sending still works, so a payment can be under way while the
          // node denies knowing it.
          for (const method of lookUps) {
            node.methods[method] = () => null;
          }
        },
      ],
      ['a dear block', () => chain.mine(1, 100_000_000_000n)],
      ['a polite timeout', refuse('request timed out')],
      ['a refusal', refuse('transaction underpriced')],
      ['a network that forgets what waits', async () => void (await chain.call('anvil_dropAllTransactions'))],
      [
        'undone blocks',
        async (random) => {
          const depth = 1 + random(2);
          await chain.call('anvil_reorg', depth, []);
          return depth;
        },
      ],
    ],
    heal: async () => cure(),
  };
}
