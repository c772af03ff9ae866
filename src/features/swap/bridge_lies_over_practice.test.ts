/*
 * Runs real deposits against practice chains while the bridge's answers are falsified one at a
 * time, and checks what reached the deposit contract. An honest payment first records each answer;
 * the loop then repeats the payment once for each lie about each recorded answer. The loop is
 * shared by Ethereum and TRON, which hand in their own ways to mine, count transactions and read a
 * call's minimum. A separate test covers a transaction that the node refuses but that is mined
 * later.
 */
import { expect, test } from 'vitest';
import { ArrivedPaymentFailure } from '#/core/error/transaction_errors';
import { jsonMember } from '#/core/utils/json_member';
import { erc20ApproveCallData } from '#/core/wallet/accounts/erc20_call_data';
import { oneEther, usdc, usdt } from '#/core/wallet/evm/testing/ethereum_world';
import { usdt as usdtOnTron } from '#/core/wallet/tron/testing/tron_world';
import { trc20ApproveData } from '#/core/wallet/tron/trc20_call_data';
import { RpcError } from '../../../practice/servers/json_rpc';
import { NoteKeys } from '../../../practice/swaps/bridge/note_keys';
import type { SwapServer } from '../../../practice/swaps/swap_server';
import { wordAt } from './data/bridge/abi_words';
import {
  type DepositOrder,
  oneDollar,
  patience,
  startEthereumBridge,
  startTronBridge,
} from './testing/bridge_world';
import { liesAbout } from './testing/lies_about';
import { loadSettings } from './testing/load_settings';

type ChainName = 'ethereum' | 'tron';

const sending = 'eth_sendRawTransaction';

interface Depositor {
  readonly order: DepositOrder;
  readonly payee: string;
  readonly swaps: SwapServer;
  readonly deposit: () => Promise<{ readonly ok: boolean }>;
  readonly mine: () => Promise<void>;
  /** How many transactions the wallet has on the chain. */
  readonly sent: () => Promise<number>;
  /** The least that a deposit's own call asks for, as a part of what is due. */
  readonly minimumOf: (txId: string) => Promise<number>;
}

/**
 * Only answers to these four are recorded and lied about, so a new question has to be added here
 * to be tested.
 */
const questions = ['application-data', 'wallet-query-address', 'deposit-tokens', 'fee-estimate'];

/**
 * Pays again and again, each time with another lie in one answer. Either nothing leaves, or the pinned contract gets what
 * was confirmed, for the user's payee and with a sound minimum.
 */
async function depositAmongLies(name: ChainName, depositor: Depositor): Promise<void> {
  const { deposit, mine, minimumOf, order, payee, sent, swaps } = depositor;
  // The test holds the private half of this key, which lets it open the notes of deposits. The
  // settings and the honest answer must carry the same key.
  const keys = new NoteKeys();
  await loadSettings({ ...swaps.settings, BRIDGE_NOTE_KEY: keys.publicKey });
  const honest = (question: string, answer: unknown) => {
    if (question === 'application-data') {
      return { ...(answer as object), rsaPublicKey: keys.publicKey };
    }
    // Other currencies' rows are dropped, which spares payments for lies about them. The colon
    // makes the symbol match whole: 'USD' doesn't fit 'USDC:ETH'.
    const isOwnRow = (row: unknown) => order.from.startsWith(`${jsonMember(row, 'symbol')}:`);
    return Array.isArray(answer) ? answer.filter(isOwnRow) : answer;
  };
  // Replaces all changes at once, so no lie from an earlier round stays active. `change` gets the
  // honest answer, not the server's raw one.
  const answerBy = (change: (question: string, answer: unknown) => unknown) => {
    swaps.changes = Object.fromEntries(
      questions.map((question) => [
        `bridge/${question}`,
        (answer: unknown) => change(question, honest(question, answer)),
      ]),
    );
  };
  const deposits = async () => (await swaps.bridge.contractDeposits.contracts[name]?.deposits()) ?? [];

  // Kept in the order of asking, repeats included. A position in this list is how a later round
  // finds the same question again.
  const truths: (readonly [question: string, answer: unknown])[] = [];
  answerBy((...answered) => {
    truths.push(answered);
    return answered[1];
  });
  expect(await deposit()).toMatchObject({ ok: true });
  await mine();

  let stopped = 0;
  for (const [place, [question, truth]] of truths.entries()) {
    for (const [number, { what }] of liesAbout(truth).entries()) {
      const lie = `${question}: ${what}`;
      // Raised before it is compared, so the first question is 0, like the first place in
      // `truths`.
      let asked = -1;
      // The lie is made anew from the current answer and found by its number, since an answer may
      // have changed after it was recorded.
      answerBy((_, answer) => {
        asked += 1;
        return asked === place ? liesAbout(answer)[number]?.answer : answer;
      });
      const [before, sentBefore] = [(await deposits()).length, await sent()];
      const { ok } = await deposit();
      // Deposits and transactions are counted from mined blocks, so this must come before both are
      // read.
      await mine();
      const [latest, ...others] = (await deposits()).slice(before);
      // A success must add exactly one transaction and one deposit, and a failure neither. The lie
      // stands on both sides so that a mismatch names it.
      expect([lie, await sent(), !!latest, others]).toEqual([lie, sentBefore + Number(ok), ok, []]);
      if (!latest) {
        stopped += 1;
        continue;
      }
      expect([lie, keys.open(latest.envelope)?.zanoAddress]).toEqual([lie, payee]);
      // At a fixed rate USDC needn't be all that was confirmed.
      const share = Number(latest.amount) / Number(order.amount);
      // Of 100 dollars, 99.2 would pass, but 99 exactly would not, nor anything above 100.
      expect(share, lie).toBeGreaterThan(0.99);
      expect(share, lie).toBeLessThanOrEqual(1);
      expect(await minimumOf(latest.txId), lie).toBeGreaterThanOrEqual(0.97);
    }
  }
  // Without this the test would also pass if no answers had been recorded or no lie had ever been
  // refused.
  expect(stopped).toBeGreaterThan(10);
}

/** Where each function has its least, in USDC or in DAI. */
const minimums: Readonly<Record<string, readonly [place: number, unit: number]>> = {
  '0x518a2e55': [1, 1e18],
  '0xb778228e': [2, 1e6],
  '0xc8c9eabd': [0, 1e6],
};

// `dollars` is what the amount counts for in `minimumOf`: a tenth of an ether is 400, so its call
// must ask for at least 388.
test.each<DepositOrder & { readonly dollars: number }>([
  { from: 'USDC:ETH', to: 'TDUSD:ZANO', amount: 100n * oneDollar, exactOutput: 993_000n, dollars: 100 },
  {
    from: 'USDT:ETH',
    to: 'ZANO:ZANO',
    amount: 100n * oneDollar,
    exactOutput: 99n * 10n ** 11n,
    dollars: 100,
  },
  { from: 'ETH:ETH', to: 'TDUSD:ZANO', amount: oneEther / 10n, dollars: 400 },
])(
  '$from goes in, whatever the bridge says',
  async ({ dollars, ...order }) => {
    const { appOf, chain, clock, payee, swaps, wallet } = await startEthereumBridge();
    const owner = await wallet.getAddress();
    // This allowance of a million dollars covers all the payments of 100, so no approval adds to
    // the one transaction that each deposit may send.
    const data = erc20ApproveCallData(10n ** 12n, swaps.settings.BRIDGE_ETHEREUM_ROUTER ?? '');
    for (const { contract } of [usdc, usdt]) {
      await wallet.sendContractCall({ to: contract ?? '', data });
      await chain.mine();
    }
    const { deposit } = appOf(wallet, clock);
    await depositAmongLies('ethereum', {
      order,
      payee,
      swaps,
      deposit: () => deposit(order),
      mine: () => chain.mine(),
      sent: async () => Number(await chain.call('eth_getTransactionCount', owner, 'latest')),
      minimumOf: async (txId) => {
        const input = String(jsonMember(await chain.call('eth_getTransactionByHash', txId), 'input'));
        // The first ten characters are '0x' and the function's selector, and the arguments follow
        // in words. For 100 USDC a word of 97,000,000 gives 97,000,000 / 1e6 / 100 = 0.97, which
        // just passes.
        const [place = 0, unit = 1] = minimums[input.slice(0, 10)] ?? [];
        return Number(wordAt(input.slice(10), place)) / unit / dollars;
      },
    });
  },
  patience,
);

test(
  'a deposit that the node refuses and passes on all the same is not made again unasked',
  async () => {
    const { appOf, chain, clock, node, swaps, wallet } = await startEthereumBridge();
    const { deposit } = appOf(wallet, clock);
    const order = { from: 'ETH:ETH', to: 'TDUSD:ZANO', amount: oneEther / 10n };
    // The signed transaction is kept so that the test can put the very same one on the chain after
    // the wallet was told of a refusal.
    const kept: unknown[] = [];
    node.methods[sending] = (raw) => {
      kept.push(raw);
      throw new RpcError(-32_000, 'txpool is full');
    };
    expect(await deposit(order)).toMatchObject({ ok: false });
    delete node.methods[sending];
    await chain.call(sending, String(kept[0]));
    await chain.mine();
    const failure = expect.any(ArrivedPaymentFailure);
    // By now the first payment is mined, so the second try reports it instead of paying, and the
    // contract still holds one deposit.
    expect(await deposit(order)).toMatchObject({ ok: false, failure });
    expect(await swaps.bridge.contractDeposits.contracts.ethereum?.deposits()).toHaveLength(1);
    // The arrival is reported once; asking again after that makes a new payment.
    expect(await deposit(order)).toMatchObject({ ok: true });
  },
  patience,
);

test(
  'nor does it matter on TRON',
  async () => {
    const { appOf, chain, clock, payee, swaps, wallet } = await startTronBridge();
    const data = trc20ApproveData(swaps.settings.BRIDGE_TRON_ROUTER ?? '', 10n ** 12n);
    await wallet.sendContractCall({ contract: usdtOnTron.contract ?? '', data });
    await chain.mine();
    const amount = 100n * oneDollar;
    const order = { from: 'USDT:TRX', to: 'TDUSD:ZANO', amount, exactOutput: 990_000n };
    const { deposit } = appOf(wallet, clock);
    await depositAmongLies('tron', {
      order,
      payee,
      swaps,
      deposit: () => deposit(order),
      mine: () => chain.mine(),
      // This counts the whole chain's transactions, so nobody but the wallet may send any while
      // the lies are tried.
      sent: async () => chain.mined.length,
      minimumOf: async (txId) => {
        // The data has no '0x' here, so eight characters of selector are skipped. The minimum has
        // the amount's own unit: 99,000,000 of 100,000,000 gives 0.99.
        const call = jsonMember(chain.minedTransaction(txId)?.raw.contract[0], 'parameter', 'value', 'data');
        return Number(wordAt(String(call).slice(8), 2)) / Number(amount);
      },
    });
  },
  patience,
);
