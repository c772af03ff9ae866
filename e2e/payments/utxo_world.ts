/*
 * Sets up a local Bitcoin or Bitcoin Cash chain and returns the handles with which a payment run
 * funds wallets, pays, mines and checks the result. The scripts of payees and the ids of fundings
 * are noted as they arise. From these and the blocks mined since the start, `leftOf` works out
 * what the wallet should still hold, without asking the wallet. Troubles change the server or the
 * chain, and a cure puts back the server's settings and its broadcast handler.
 */
import { randomBytes } from 'node:crypto';
import { hex } from '@scure/base';
import { Address } from '@scure/btc-signer';
import { encodeCashAddress } from '#/core/address/codecs/encode_cash_address';
import {
  buildPayment,
  type ChainName,
  type ChainWallet,
  startChainWorld,
} from '#/core/wallet/utxo/testing/chain_world';
import type { LocalChain } from '../../practice/bitcoin/local_chain/local_chain';
import { RpcError } from '../../practice/servers/json_rpc';
import type { PaymentWorld } from './payment_world';

const broadcast = 'blockchain.transaction.broadcast';
/**
 * "done" stands here twice, so a draw from the four gives it half of the time.
 */
const moments = ['asked', 'done', 'done', 'answering'] as const;
const refusals = ['dust', 'server busy - request timed out', 'bad-txns-inputs-missingorspent'];
const coins = 12;
/**
 * `leftOf` also uses this value to tell a funding output from the others in the same transaction.
 */
const coinValue = 60_000n;
const blockMs = 600_000;

export async function startUtxoPayments(name: ChainName): Promise<PaymentWorld<ChainWallet>> {
  const world = await startChainWorld(name);
  const { chain, clock, server } = world;
  const firstHeight = chain.height;
  /** Their scripts. */
  const payees = new Set<string>();
  const fundings = new Set<string>();
  const scriptOf = (address: string) => chain.rules.scriptOf(address) ?? new Uint8Array();
  // The handler as it was at the start. The false refusal calls it, and `cure` puts it back.
  const { [broadcast]: take = () => {} } = server.methods;
  const cure = () => {
    server.breaks = null;
    server.refusal = null;
    server.methods[broadcast] = take;
  };
  return {
    chain,
    clock,
    amount: 10_000n,
    finalAfter: 8,
    walletAt: world.walletAt,
    // Twelve separate coins, 720,000 satoshis in all, so a payment can spend one while others are
    // left. The sync after each lets the wallet learn of it before it is asked for the next
    // address.
    async fund(wallet) {
      for (let coin = 0; coin < coins; coin += 1) {
        fundings.add(chain.pay(await wallet.getAddress(), coinValue));
        await wallet.syncNow();
      }
    },
    kill: world.killApp,
    sync: (wallet) => wallet.syncNow(),
    async mine(blocks) {
      chain.mine(blocks);
      clock.advance(blockMs * blocks);
    },
    async payee() {
      const hash = randomBytes(20);
      const address =
        name === 'bitcoin'
          ? Address().encode({ type: 'wpkh', hash })
          : encodeCashAddress({ version: 0, hash });
      // Noted before anyone can pay the address. Otherwise `leftOf` would take the payment for
      // change and count it as still held.
      payees.add(hex.encode(scriptOf(address)));
      return address;
    },
    build: (wallet, payee, amount, terms) => buildPayment(wallet, payee, amount, terms),
    received: async (payee) => chain.paymentsTo(payee).reduce((sum, { amount }) => sum + amount, 0n),
    held: async () => leftOf(chain, firstHeight, fundings, payees),
    loseAnswers() {
      server.breaks = { method: broadcast, when: 'done' };
    },
    troubles: [
      [
        'a connection that breaks',
        (random) => {
          const when = moments[random(moments.length)] ?? 'asked';
          const method = random(2) ? broadcast : 'blockchain.transaction.get';
          server.breaks = { method, when };
          return `${method} ${when}`;
        },
      ],
      [
        'a refusal',
        (random) => {
          server.refusal = refusals[random(refusals.length)] ?? '';
          return server.refusal;
        },
      ],
      [
        'a false refusal',
        () => {
          // The transaction is taken first and refused afterwards, so the payee can be paid
          // although the wallet was told of an error.
          server.methods[broadcast] = (params) => {
            take(params);
            throw new RpcError(1, 'the transaction was rejected by network rules');
          };
        },
      ],
      ['a cure', cure],
      ['a cure', cure],
      [
        'undone blocks',
        (random) => {
          // One or two blocks, as `random(2)` gives 0 or 1.
          const count = 1 + random(2);
          chain.replaceBlocks(count);
          return count;
        },
      ],
      ['a network that forgets what waits', () => chain.forgetUnconfirmed()],
    ],
    heal: async () => cure(),
  };
}

/** What came out of these coins and went to nobody else. */
function leftOf(
  chain: LocalChain,
  firstHeight: number,
  fundings: ReadonlySet<string>,
  others: ReadonlySet<string>,
) {
  // Covers the blocks after the start only: from 100 to a height of 103 these are 101, 102 and
  // 103. What still waits for a block is not counted.
  const ids = Array.from({ length: chain.height - firstHeight }, (_, place) =>
    chain.transactionsAt(firstHeight + 1 + place),
  ).flat();
  const transactions = ids.flatMap((id) => chain.transaction(id) ?? []);
  const own = new Map<string, bigint>();
  let known = -1;
  // Repeats until a pass finds no new coin. It starts below zero so that the first pass takes
  // place with an empty map.
  while (own.size > known) {
    known = own.size; // A block need not hold a coin before what spends it.
    for (const { id, inputs, outputs } of transactions) {
      const isOwn = inputs.some((input) => own.has(input));
      for (const [index, { lockingBytecode, valueSatoshis }] of outputs.entries()) {
        const isFunding = fundings.has(id) && valueSatoshis === coinValue;
        if (isFunding || (isOwn && !others.has(hex.encode(lockingBytecode)))) {
          own.set(`${id}:${index}`, valueSatoshis);
        }
      }
    }
  }
  // Spent coins go only now, since the passes above need them to recognise change. A coin of
  // 60,000 that paid 10,000 and left 49,800 as change ends as 49,800.
  for (const input of transactions.flatMap(({ inputs }) => inputs)) {
    own.delete(input);
  }
  return [...own.values()].reduce((sum, value) => sum + value, 0n);
}
