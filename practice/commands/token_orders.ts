/*
 * Carries token orders from the practice command to a node in another process, and holds both ends
 * of that path. On the command's side an order is checked, turned into atomic units and sent as
 * JSON-RPC; on the node's side fillTokenOrder unpacks it and acts on the chain. Both ends must
 * agree on method names, on the order of parameters and on amounts being sent as text. Solana and
 * Tron share all this and differ only in their descriptions.
 */
import type { Asset } from '#/core/assets/asset';
import { contractTokenSpecFor } from '#/core/assets/contract_token_spec';
import { nativeAsset } from '#/core/assets/native_asset';
import type { CoinType } from '#/core/coins/coin_type';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { parseJson } from '#/core/utils/parse_json';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import type { ContractChain, ContractLog } from '../services/contract_chain';
import type { PayingChain, ReceivedPayment } from '../services/paying_chain';
import { askJsonRpc } from './ask_json_rpc';
import { localPortIn } from './local_port_in';
import type { PracticeChain, PracticeOrder, PracticePayment } from './practice_chain';
import { readReceived } from './read_received';

/** Whether a question to a practice node is one of this file's orders. */
export const isTokenOrder = (method: string) =>
  ['practice_fund', 'practice_pay', 'practice_received', 'practice_put', 'practice_logs'].includes(method);

interface TokenChainDescription {
  readonly name: string;
  /** The chain's own coin first. */
  readonly assets: readonly [Asset, ...Asset[]];
  /** In atomic units. */
  readonly mostAmount: bigint;
  /** The key of ".env" that leads the app to the node. */
  readonly setting: string;
  readonly usualPort: number;
}

/** All that a practice chain has. The app doesn't know the strange token, so that people can try to add one. */
export function tokensOf(coin: CoinType, strangeContract: string) {
  const native = nativeAsset(coin);
  // What isn't named here stays as it is in the chain's own coin, the decimals among it.
  const strangeToken = native.copyWith({
    ticker: 'PRACTICE',
    name: 'Practice Token',
    contract: strangeContract,
  });
  const known = contractTokenSpecFor(coin)?.builtInTokens ?? [];
  const assets: TokenChainDescription['assets'] = [native, ...known, strangeToken];
  return { assets, strangeToken };
}

/** What people ask of the running practice node. */
export function commandsOverNode(
  chain: TokenChainDescription,
): Pick<PracticeChain, 'fund' | 'pay' | 'received'> {
  return {
    fund: (order) => orderTokens('practice_fund', order, chain),
    pay: (order) => orderTokens('practice_pay', order, chain),
    received: (address) => askForTokens(address, chain),
  };
}

async function orderTokens(
  method: 'practice_fund' | 'practice_pay',
  order: PracticeOrder,
  { assets, mostAmount, name, setting, usualPort }: TokenChainDescription,
): Promise<PracticePayment> {
  // Without a ticker the order means the chain's own coin, which is why that stands first in the
  // assets.
  const [ticker = assets[0].ticker] = order.details;
  // Only the typed ticker is put in capitals, so "practice" finds PRACTICE, but an asset listed in
  // small letters would not be found.
  const asset = assets.find((known) => known.ticker === ticker.toUpperCase());
  if (!asset) {
    const known = assets.map((one) => one.ticker).join(', ');
    throw new EngineRefusal(`There is no "${ticker}" on this chain of ${name}. It has ${known}.`);
  }
  const amount = decimalToAtomic(order.amount, asset.decimals);
  // Zero is refused here too, since 0n is falsy. The limit counts atomic units whatever the asset:
  // with 9 decimals, "1.5" is compared as 1500000000.
  if (!amount || amount > mostAmount) {
    throw new EngineRefusal(`"${order.amount}" is not an amount of ${asset.ticker}.`);
  }
  const port = await localPortIn(setting, usualPort);
  // The amount travels as text, because JSON can't hold a bigint and a number loses digits above
  // 2^53.
  const txId = await askJsonRpc(port, method, [order.address.trim(), asset.contract, `${amount}`]);
  return { ticker: asset.ticker, txId: String(txId) };
}

async function askForTokens(
  address: string,
  { setting, usualPort }: TokenChainDescription,
): Promise<ReceivedPayment[]> {
  const port = await localPortIn(setting, usualPort);
  return readReceived(await askJsonRpc(port, 'practice_received', [address]));
}

/** The contracts of the chain behind it. */
export function contractsOverNode({ setting, usualPort }: TokenChainDescription): ContractChain {
  // The port is looked up for each question, not once when the object is made.
  const ask = async (method: string, ...params: readonly unknown[]) =>
    askJsonRpc(await localPortIn(setting, usualPort), method, params);
  return {
    async putContract(address, code, words) {
      // Words are sent as text for the same reason as amounts, and fill makes bigints of them
      // again.
      await ask('practice_put', address, code, words.map(String));
    },
    logsOf: async (address) => (await ask('practice_logs', address)) as readonly ContractLog[],
  };
}

/**
 * Paying must be complete, because fill calls pay, mint and received without asking whether they
 * exist. Contracts may be missing, hence the optional calls there.
 */
interface TokenChain extends Required<PayingChain>, Partial<ContractChain> {
  mine(): void | Promise<void>;
}

/** The node's side of it. */
export async function fillTokenOrder(chain: TokenChain, request: string): Promise<unknown> {
  const { id, method, params } = parseJson(request) as Readonly<Record<string, unknown>>;
  try {
    // The await has to stay inside the try; otherwise a failed payment would reject the whole
    // answer instead of becoming an error under the request's id.
    return { jsonrpc: '2.0', id, result: await fill(chain, String(method), params as readonly string[]) };
  } catch (error) {
    return { jsonrpc: '2.0', id, error: { code: -32000, message: (error as Error).message } };
  }
}

async function fill(chain: TokenChain, method: string, params: readonly unknown[]): Promise<unknown> {
  // These names fit funding and paying. The other methods send an address first as well, and
  // practice_put reads the rest anew below.
  const [address, contract, amount] = params as [string, string | null, string];
  switch (method) {
    case 'practice_received':
      return chain.received(address);
    case 'practice_logs':
      return chain.logsOf?.(address);
    case 'practice_put': {
      const [, code, words] = params as [string, string, readonly string[]];
      await chain.putContract?.(address, code, words.map(BigInt));
      return 'done';
    }
    default: {
      // A null contract means the chain's own coin, which is paid; a token is minted to the
      // address instead.
      const txId = await (contract === null
        ? chain.pay(address, BigInt(amount))
        : chain.mint(contract, address, BigInt(amount)));
      // Mining comes after the payment, so the new block can hold it and the coins can be spent at
      // once. A practice_pay is left to wait for the next block.
      if (method === 'practice_fund') {
        await chain.mine();
      }
      return txId;
    }
  }
}

/** What a person's word does to many kinds of request at once. */
export function faultsOf<Fault>(names: readonly string[], fault: Fault): Readonly<Record<string, Fault>> {
  // All names share one fault object: ['a', 'b'] with status 429 gives both a and b that status.
  return Object.fromEntries(names.map((name) => [name, fault]));
}
