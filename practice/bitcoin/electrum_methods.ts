/*
 * Builds the table of Electrum methods that a local server answers from, each a function from the
 * request's parameters to the answer. Nothing about the chain is kept here: a method reads the
 * server's height, lie, refusal and fee rates when it is called, so a change to them shows in the
 * next answer. Requests about scripts go through one history function, which is where made-up
 * payments come in. Failures leave as `RpcError`, and a broadcast turns the chain's refusals into
 * one.
 */
import { createHash } from 'node:crypto';
import { RpcError, type RpcMethods } from '../servers/json_rpc';
import type { HistoryEntry, LocalChain } from './local_chain/local_chain';
import { MerkleTree } from './local_chain/merkle_tree';
import { TransactionRefusal } from './local_chain/transaction_refusal';

/** How many headers go out in one answer, as with real servers. */
const mostHeaders = 2016;

/** What a server tells of its chain, and how it errs. */
interface ToldChain {
  readonly shownChain: LocalChain;
  /**
   * The tip that clients hear of, which may lie below the chain's own height. Histories and
   * headers stop here.
   */
  readonly height: number;
  /**
   * With a text, each broadcast fails with it; with null the chain itself decides.
   */
  readonly refusal: string | null;
  readonly lie: 'transactions' | 'histories' | null;
  readonly feeRates: Readonly<Record<number, number>>;
  readonly relayFee: number;
  header(height: number): string;
}

/** What our wallets and Debian's `electrum` ask a server. */
export function electrumMethods(server: ToldChain): RpcMethods {
  // Status, history and balance all come from here, so under a lie they rest on the same made-up
  // entry.
  const historyOf = (scriptHash: string): readonly HistoryEntry[] =>
    server.lie === 'histories'
      ? [someonesPayment(scriptHash)]
      : server.shownChain.historyOf(scriptHash, server.height);

  // Turns the chain's null into an error for the client, so the caller can take the result apart
  // without a check.
  const existing = (id: string) => {
    const transaction = server.shownChain.transaction(id);
    if (!transaction) {
      throw new RpcError(2, 'daemon error: No such mempool or blockchain transaction.');
    }
    return transaction;
  };

  return {
    'server.version': (params) => ['Local server', protocolFor(server.shownChain.rules.protocol, params)],
    'server.ping': () => null,
    'server.banner': () => 'A local server for tests',
    'server.donation_address': () => '',
    'server.peers.subscribe': () => [],
    'mempool.get_fee_histogram': () => [],

    'blockchain.headers.subscribe': () => ({ height: server.height, hex: server.header(server.height) }),
    'blockchain.block.header': (params) => {
      const height = Number(list(params)[0]);
      // Written as a negation so that NaN, from a missing or unreadable height, is refused too:
      // `height > server.height` would let it through.
      if (!(height <= server.height)) {
        throw new RpcError(1, `height ${height} out of range`);
      }
      return server.header(height);
    },
    'blockchain.block.headers': (params) => {
      const [first = 0, wanted = 0] = list(params).map(Number);
      // Cut to what was asked for, to the limit and to what is left up to the tip, which counts
      // itself. At height 960,000, a request for 10 from 959,999 gets 2; a start beyond the tip
      // gets 0, not a negative count.
      const count = Math.max(0, Math.min(wanted, mostHeaders, server.height - first + 1));
      const headers = Array.from({ length: count }, (_, index) => server.header(first + index));
      return { count, hex: headers.join(''), max: mostHeaders };
    },

    'blockchain.estimatefee': (params) => {
      const blocks = Number(list(params)[0]);
      // Objects list whole-number keys in ascending order, so the last match is the longest wait
      // that still fits. With rates for 2, 6 and 24 blocks, a request for 10 gets the rate for 6;
      // a request for 1 finds none and gets -1.
      const [, rate] = Object.entries(server.feeRates).findLast(([target]) => Number(target) <= blocks) ?? [];
      return rate === undefined ? -1 : inCoins(rate);
    },
    'blockchain.relayfee': () => inCoins(server.relayFee),

    'blockchain.scripthash.subscribe': (params) => statusOf(historyOf(String(list(params)[0]))),
    'blockchain.scripthash.get_history': (params) =>
      historyOf(String(list(params)[0])).map(({ id, height }) =>
        height > 0 ? { tx_hash: id, height } : { tx_hash: id, height, fee: server.shownChain.feeOf(id) },
      ),
    'blockchain.scripthash.get_balance': (params) => {
      const scriptHash = String(list(params)[0]);
      // Changes are below 0 where the script spends, so the unconfirmed sum can be negative. A
      // made-up entry adds 0n, since the chain finds no transaction under its id.
      const sum = (isCounted: (entry: HistoryEntry) => boolean) =>
        historyOf(scriptHash)
          .filter(isCounted)
          .reduce((total, { id }) => total + server.shownChain.changeOf(scriptHash, id), 0n);
      return {
        confirmed: sum(({ height }) => height > 0),
        unconfirmed: sum(({ height }) => height <= 0),
      };
    },

    'blockchain.transaction.get': (params) => {
      const { raw, outputs } = existing(String(list(params)[0]));
      return server.lie === 'transactions' ? richer(raw, outputs) : raw;
    },
    'blockchain.transaction.get_merkle': (params) => {
      const [id = '', height] = list(params);
      const transactions = server.shownChain.transactionsAt(Number(height));
      const position = transactions.indexOf(String(id));
      // A height without a mined block gives an empty list, so it ends here just like an id that
      // isn't in the block.
      if (position < 0) {
        throw new RpcError(1, `tx ${id} not in block at height ${height}`);
      }
      return { block_height: height, merkle: new MerkleTree(transactions).branchOf(position), pos: position };
    },
    'blockchain.transaction.broadcast': (params) => {
      const raw = String(list(params)[0]);
      try {
        // Comes before `submit`, so a refusal leaves the chain untouched. It throws the same class
        // as the chain does, so that both get the same wording below.
        if (server.refusal !== null) {
          throw new TransactionRefusal(server.refusal);
        }
        return server.shownChain.submit(raw);
      } catch (error) {
        // Only refusals become an answer about network rules; other errors pass through unchanged.
        if (!(error instanceof TransactionRefusal)) {
          throw error;
        }
        throw new RpcError(1, `the transaction was rejected by network rules.\n\n${error.message}\n[${raw}]`);
      }
    },
  };
}

function list(params: unknown): readonly unknown[] {
  // A lone value counts as the first parameter, and missing parameters give a list that holds
  // undefined.
  return Array.isArray(params) ? params : [params];
}

/** The highest version that both sides speak. */
function protocolFor(ours: string, params: unknown): string {
  // The second parameter is one version or a pair of lowest and highest; `flat` and `at(-1)` take
  // the highest from either. Without one the text is "undefined", which sorts after digits, so our
  // own version wins.
  const offered = String([list(params)[1]].flat().at(-1));
  return offered < ours ? offered : ours;
}

/** Satoshis a byte, as Bitcoin's nodes write them: coins for a thousand bytes. */
function inCoins(rate: number): number {
  // 12 satoshis a byte are 12,000 for a thousand bytes, or 0.00012 coins. Eight decimals are whole
  // satoshis.
  return Number((rate / 100_000).toFixed(8));
}

/**
 * Heights are part of the hashed text, so the status changes when a waiting transaction gets into
 * a block, and subscribers hear of it. Null stands for a script without history.
 */
function statusOf(history: readonly HistoryEntry[]): string | null {
  const text = history.map(({ id, height }) => `${id}:${height}:`).join('');
  return text === '' ? null : createHash('sha256').update(text).digest('hex');
}

/** One that the server has made up: it has no such transaction. */
function someonesPayment(scriptHash: string): HistoryEntry {
  // Derived from the script hash, so the same script gets the same id, and its status stays the
  // same between calls.
  return { id: createHash('sha256').update(scriptHash).digest('hex'), height: 1 };
}

/** The same transaction, but each output holds a hundred times as much. */
function richer(raw: string, outputs: readonly { valueSatoshis: bigint }[]): string {
  // Outputs hold their value as 8 bytes, lowest first: 1,000 is e803000000000000 and becomes
  // a086010000000000 for 100,000. The length stays the same, so the rest of the transaction still
  // parses.
  const written = (value: bigint) => {
    const bytes = Buffer.alloc(8);
    bytes.writeBigUInt64LE(value);
    return bytes.toString('hex');
  };
  // `replace` changes only the first match, so two outputs of equal value are changed one after
  // the other.
  return outputs.reduce(
    (hex, { valueSatoshis }) => hex.replace(written(valueSatoshis), written(valueSatoshis * 100n)),
    raw,
  );
}
