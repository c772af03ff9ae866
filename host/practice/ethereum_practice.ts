/*
 * Runs an Ethereum chain for practice behind a local node, and sends that node the orders to put
 * money on an address. `serve` starts the chain, mines on a timer and keeps the node listening.
 * `fund` and `pay` never touch the chain themselves: they turn the order into a JSON-RPC request
 * to a local port, which `PayingNode` carries out on the chain it shares with the node. So `serve`
 * has to be running before either can succeed.
 */
import { isValidEvmAddress } from '#/core/address/is_valid_evm_address';
import type { Asset } from '#/core/assets/asset';
import { contractTokenSpecFor } from '#/core/assets/contract_token_spec';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { jsonMember } from '#/core/utils/json_member';
import { parseJson } from '#/core/utils/parse_json';
import { EthereumChain } from '../../e2e/servers/ethereum_chain';
import { EthereumNode } from '../../e2e/servers/ethereum_node';
import { EngineRefusal } from '../engines/engine_refusal';
import { askJsonRpc } from './ask_json_rpc';
import { localPortIn } from './local_port_in';
import type { PracticeChain, PracticeOrder } from './practice_chain';
import { servePracticeNode } from './serve_practice_node';

const usualPort = 21_003;
const blockTimeMs = 12_000;
/**
 * Counts the smallest units of whichever asset is ordered, not only of ether: with 18 decimals it
 * allows a billion whole coins, with 6 decimals 10^21.
 */
const mostWei = 10n ** 27n;

const ether = nativeAsset(CoinType.ethereum);

/** The app doesn't know it, so that people can try to add a token. */
const strangeToken = ether.copyWith({
  ticker: 'PRACTICE',
  name: 'Practice Token',
  contract: '0x1000000000000000000000000000000000000001',
});

/**
 * What an order can name. The first match by ticker wins, so a built-in token would hide a later
 * one of the same ticker.
 */
const assets: readonly Asset[] = [
  ether,
  ...(contractTokenSpecFor(CoinType.ethereum)?.builtInTokens ?? []),
  strangeToken,
];

export const ethereumPractice: PracticeChain = {
  knows: isValidEvmAddress,
  fund: (order) => ask('practice_fund', order),
  pay: (order) => ask('practice_pay', order),

  async serve(port = usualPort) {
    // So that the program behind the node ends too.
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
      // A signal without a handler ends Node.js without its `exit` event; calling `process.exit`
      // lets handlers of that event run.
      process.once(signal, () => process.exit());
    }
    const chain = await EthereumChain.start();
    await chain.addToken(strangeToken.contract ?? '', { ...strangeToken, symbol: strangeToken.ticker });
    // Mined before the node listens, so that its first caller needn't wait for the timer below.
    await chain.mine();
    setInterval(() => void chain.mine(), blockTimeMs);
    await servePracticeNode(new PayingNode(chain), port, {
      greeting: `An Ethereum node listens. Its chain is its own, and ends with it. Use it with new wallets only: a payment that
is signed for it is valid on the real chain too, where somebody could send it from the same account.
A token that the app doesn't know lies at ${strangeToken.contract}.`,
      settings: ['ETH_NODES', 'ETH_HISTORY_API_URL'],
      troubles: {
        behind: { blocksBehind: 1000 },
        forked: { isOnWrongChain: true },
        busy: { faults: faultsOf(['eth_call', 'eth_getBalance', 'eth_feeHistory'], { status: 429 }) },
        mute: { faults: faultsOf(['eth_sendRawTransaction'], { losesAnswer: true }) },
        unindexed: { faults: faultsOf(['txlist', 'tokentx', 'txlistinternal'], { status: 503 }) },
      },
      events: {
        async block() {
          await chain.mine();
          return `Block ${chain.height} is there.`;
        },
        async freeze() {
          await chain.refuse(strangeToken.contract ?? '', 'This token is frozen');
          return `From the next block on ${strangeToken.ticker} refuses all payments.`;
        },
        async thaw() {
          await chain.refuse(strangeToken.contract ?? '', '');
          return `From the next block on ${strangeToken.ticker} takes payments again.`;
        },
      },
    });
  },
};

/** Pays whom the command names. */
class PayingNode extends EthereumNode {
  readonly #payer: EthereumChain;

  constructor(chain: EthereumChain) {
    super(null, chain);
    this.#payer = chain;
  }

  /**
   * Picks out the practice methods by prefix, so `practice_fund` is paid here while `eth_call`
   * goes on to the ordinary node.
   */
  protected override answer(url: URL, body: string): unknown {
    const name = this.nameOf(url, body);
    return name.startsWith('practice_') ? this.#pay(name, parseJson(body)) : super.answer(url, body);
  }

  async #pay(name: string, request: unknown): Promise<unknown> {
    // The order must match the array that `ask` sends. The amount travels as decimal text, since
    // JSON can't write a bigint; `BigInt` throws if it is no whole number.
    const [address, contract, amount] = jsonMember(request, 'params') as [string, string | null, string];
    const result = await (contract === null
      ? this.#payer.pay(address, BigInt(amount))
      : this.#payer.mint(contract, address, BigInt(amount)));
    // Funding is followed by a block at once. A plain payment gets none here, so it can be watched
    // while it waits for the timer or the `block` event.
    if (name === 'practice_fund') {
      await this.#payer.mine();
    }
    return { jsonrpc: '2.0', id: jsonMember(request, 'id'), result };
  }
}

/**
 * Without details the order means ether: an amount of 1.5 is then sent as "1500000000000000000".
 */
async function ask(method: string, order: PracticeOrder): Promise<string> {
  const [ticker = ether.ticker] = order.details;
  const asset = assets.find((known) => known.ticker === ticker.toUpperCase());
  if (!asset) {
    const known = assets.map((one) => one.ticker).join(', ');
    throw new EngineRefusal(`There is no "${ticker}" on this chain of Ethereum. It has ${known}.`);
  }
  const amount = decimalToAtomic(order.amount, asset.decimals);
  // Zero is refused here too, because `0n` is falsy; exactly `mostWei` still passes.
  if (!amount || amount > mostWei) {
    throw new EngineRefusal(`"${order.amount}" is not an amount of ${asset.ticker}.`);
  }
  const port = await localPortIn('ETH_NODES', usualPort);
  await askJsonRpc(port, method, [order.address.trim(), asset.contract, `${amount}`]);
  // The ticker as the list spells it, so an order for "practice" gives back "PRACTICE".
  return asset.ticker;
}

/**
 * All names share the one fault object: `a` and `b` with status 429 become two entries that both
 * point to it.
 */
function faultsOf<Fault>(names: readonly string[], fault: Fault): Readonly<Record<string, Fault>> {
  return Object.fromEntries(names.map((name) => [name, fault]));
}
