/*
 * Offers Tron to the practice command: orders go to a running node over JSON-RPC, and serve is
 * that node. Serving starts a chain, adds a token that the app doesn't know, and makes a block
 * every few seconds, which is what confirms a stranger's payment. PayingNode picks the command's
 * orders out of the requests and leaves the rest to the usual node.
 */
import { isValidTronAddress } from '#/core/address/codecs/tron_address';
import { CoinType } from '#/core/coins/coin_type';
import { jsonMember } from '#/core/utils/json_member';
import { parseJsonOrNull } from '#/core/utils/parse_json_or_null';
import { TronChain } from '../tron/tron_chain';
import { TronNode } from '../tron/tron_node';
import { onEndSignal } from './on_end_signal';
import type { PracticeChain } from './practice_chain';
import { servePracticeNode } from './serve_practice_node';
import {
  commandsOverNode,
  contractsOverNode,
  faultsOf,
  fillTokenOrder,
  isTokenOrder,
  tokensOf,
} from './token_orders';

const usualPort = 21_004;
const blockTimeMs = 3_000;

const { assets, strangeToken } = tokensOf(CoinType.tron, 'TBRop8PopYu8atWWez3g3ueVtSpsr4Rk59');

const chainOfTokens = {
  name: 'Tron',
  assets,
  mostAmount: 10n ** 15n,
  setting: 'TRX_NODES',
  usualPort,
};

export const tronPractice: PracticeChain = {
  knows: isValidTronAddress,
  ...commandsOverNode(chainOfTokens),
  contracts: contractsOverNode(chainOfTokens),

  // A listener for a signal replaces Node's own way of ending, so it has to call exit itself. It
  // is set before the chain starts, so that Ctrl-C works the same during the start.
  async serve(port = usualPort) {
    // So that the program behind the node ends too.
    onEndSignal(() => process.exit());
    const chain = await TronChain.start();
    const { contract, name, ticker: symbol } = strangeToken;
    await chain.addToken(contract ?? '', { name, symbol, decimals: strangeToken.decimals });
    // The first block is made before the node listens, as the timer makes its own only after 3
    // seconds.
    await chain.mine();
    // A failed block rejects a promise that nobody awaits; the command's handler for such
    // rejections prints it, and the timer goes on.
    setInterval(() => void chain.mine(), blockTimeMs);
    await servePracticeNode(new PayingNode(chain), port, {
      greeting: `A Tron node listens. Its chain is its own, and ends with it.
A token that the app doesn't know lies at ${contract}.`,
      settings: ['TRX_NODES', 'TRON_PAGE_NODE_URL', 'TRON_HISTORY_API_URL'],
      troubles: {
        behind: { means: 'is 1000 blocks behind', changes: { blocksBehind: 1000 } },
        stuck: { means: 'stands still at its last block', changes: { standsStill: true } },
        forked: { means: 'follows another chain', changes: { isOnWrongChain: true } },
        busy: {
          means: 'refuses questions, as one does that has too much to do',
          changes: { faults: faultsOf(['/wallet/getaccount', '/wallet/getnowblock'], { status: 429 }) },
        },
        mute: {
          means: 'takes payments and never says so',
          changes: { faults: faultsOf(['/wallet/broadcasthex'], { losesAnswer: true }) },
        },
        unindexed: {
          means: 'finds no history',
          changes: { faults: faultsOf(['/tron/txs', '/tron/token-txs'], { status: 503 }) },
        },
      },
      events: {
        freeze: {
          means: 'the strange token refuses all payments',
          // This changes the chain and not a field of the node, so Enter alone doesn't mend it;
          // "thaw" does.
          run: () => {
            chain.refuse(contract ?? '', 'This token is frozen');
            return `From the next block on ${symbol} refuses all payments.`;
          },
        },
        thaw: {
          means: 'it takes them again',
          run: () => {
            chain.refuse(contract ?? '', '');
            return `From the next block on ${symbol} takes payments again.`;
          },
        },
      },
    });
  },
};

/** Pays whom the command names. */
class PayingNode extends TronNode {
  readonly #payer: TronChain;

  constructor(chain: TronChain) {
    super(null, chain);
    this.#payer = chain;
  }

  protected override answer(url: URL, body: string): unknown {
    // Requests to this node are told apart by path, as the faults above show, so a body need not
    // be JSON. One that can't be parsed gives no method of an order and goes on to the usual node.
    const isOrder = isTokenOrder(String(jsonMember(parseJsonOrNull(body), 'method')));
    return isOrder ? fillTokenOrder(this.#payer, body) : super.answer(url, body);
  }
}
