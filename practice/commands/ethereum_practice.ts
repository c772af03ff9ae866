/*
 * Runs a practice chain of Ethereum and gives the commands that pay on it. The commands come from
 * the helpers for token orders, which get the same description of the chain for payments and for
 * contracts. In `serve` the tokens are put on the chain and a block is made before the node
 * listens; after that a timer and the events drive it. Orders to pay arrive at the node as
 * requests like any other, and PayingNode picks them out.
 */
import { isValidEvmAddress } from '#/core/address/codecs/is_valid_evm_address';
import { CoinType } from '#/core/coins/coin_type';
import { EthereumChain } from '../ethereum/ethereum_chain';
import { EthereumNode } from '../ethereum/ethereum_node';
import { oldToken, oldTokenCode } from '../ethereum/old_token';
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

const usualPort = 21_003;
const blockTimeMs = 12_000;

/**
 * The address is that of the token that the app doesn't know. The greeting names it, and the
 * events below act on it.
 */
const { assets, strangeToken } = tokensOf(CoinType.ethereum, '0x1000000000000000000000000000000000000001');

const chainOfTokens = {
  name: 'Ethereum',
  assets,
  mostAmount: 10n ** 27n,
  setting: 'ETH_NODES',
  usualPort,
};

export const ethereumPractice: PracticeChain = {
  knows: isValidEvmAddress,
  ...commandsOverNode(chainOfTokens),
  contracts: contractsOverNode(chainOfTokens),

  async serve(port = usualPort) {
    // So that the program behind the node ends too.
    onEndSignal(() => process.exit());
    // The handler for the end signal is set before this, so a signal during the start ends the
    // process too.
    const chain = await EthereumChain.start();
    await chain.addToken(strangeToken.contract ?? '', { ...strangeToken, symbol: strangeToken.ticker });
    await chain.putContract(oldToken, oldTokenCode, []);
    // The timer first fires after 12 seconds. This block is there before the node takes its first
    // request.
    await chain.mine();
    // `void` drops the promise: the timer doesn't wait for a block to be done.
    setInterval(() => void chain.mine(), blockTimeMs);
    await servePracticeNode(new PayingNode(chain), port, {
      greeting: `An Ethereum node listens. Its chain is its own, and ends with it. Use it with new wallets only: a payment that
is signed for it is valid on the real chain too, where somebody could send it from the same account.
A token that the app doesn't know lies at ${strangeToken.contract}.`,
      settings: ['ETH_NODES', 'ETH_HISTORY_API_URL'],
      troubles: {
        behind: { means: 'is 1000 blocks behind', changes: { blocksBehind: 1000 } },
        forked: { means: 'follows another chain', changes: { isOnWrongChain: true } },
        busy: {
          means: 'refuses questions, as one does that has too much to do',
          changes: { faults: faultsOf(['eth_call', 'eth_getBalance', 'eth_feeHistory'], { status: 429 }) },
        },
        mute: {
          means: 'takes payments and never says so',
          changes: { faults: faultsOf(['eth_sendRawTransaction'], { losesAnswer: true }) },
        },
        unindexed: {
          means: 'finds no history',
          changes: { faults: faultsOf(['txlist', 'tokentx', 'txlistinternal'], { status: 503 }) },
        },
      },
      events: {
        block: {
          means: 'the next block is there at once',
          async run() {
            await chain.mine();
            return `Block ${chain.height} is there.`;
          },
        },
        freeze: {
          means: 'the strange token refuses all payments',
          // The call is awaited, but no block is made here, hence "from the next block on". The
          // event "block" brings that one at once.
          async run() {
            await chain.refuse(strangeToken.contract ?? '', 'This token is frozen');
            return `From the next block on ${strangeToken.ticker} refuses all payments.`;
          },
        },
        thaw: {
          means: 'it takes them again',
          async run() {
            await chain.refuse(strangeToken.contract ?? '', '');
            return `From the next block on ${strangeToken.ticker} takes payments again.`;
          },
        },
      },
    });
  },
};

/** Pays whom the command names. */
class PayingNode extends EthereumNode {
  /**
   * The same chain that the parent class answers from, so a payment that is ordered here shows up
   * in the node's other answers.
   */
  readonly #payer: EthereumChain;

  constructor(chain: EthereumChain) {
    super(null, chain);
    this.#payer = chain;
  }

  protected override answer(url: URL, body: string): unknown {
    // The name comes from the parent's own reading of the request. Only orders are taken out; the
    // rest goes to the parent unchanged, so its troubles and faults still apply there.
    const isOrder = isTokenOrder(this.nameOf(url, body));
    return isOrder ? fillTokenOrder(this.#payer, body) : super.answer(url, body);
  }
}
