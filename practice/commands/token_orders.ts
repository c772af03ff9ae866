import type { Asset } from '#/core/assets/asset';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { parseJson } from '#/core/utils/parse_json';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import { askJsonRpc } from './ask_json_rpc';
import { localPortIn } from './local_port_in';
import type { PracticeOrder } from './practice_chain';

/** Whether a question to a practice node is one of this file's orders. */
export const isTokenOrder = (method: string) => method === 'practice_fund' || method === 'practice_pay';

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

/** Asks the running practice node to pay somebody. Gives the ticker. */
export async function orderTokens(
  method: 'practice_fund' | 'practice_pay',
  order: PracticeOrder,
  { assets, mostAmount, name, setting, usualPort }: TokenChainDescription,
): Promise<string> {
  const [ticker = assets[0].ticker] = order.details;
  const asset = assets.find((known) => known.ticker === ticker.toUpperCase());
  if (!asset) {
    const known = assets.map((one) => one.ticker).join(', ');
    throw new EngineRefusal(`There is no "${ticker}" on this chain of ${name}. It has ${known}.`);
  }
  const amount = decimalToAtomic(order.amount, asset.decimals);
  if (!amount || amount > mostAmount) {
    throw new EngineRefusal(`"${order.amount}" is not an amount of ${asset.ticker}.`);
  }
  const port = await localPortIn(setting, usualPort);
  await askJsonRpc(port, method, [order.address.trim(), asset.contract, `${amount}`]);
  return asset.ticker;
}

interface TokenChain {
  pay(address: string, amount: bigint): string | Promise<string>;
  mint(contract: string, address: string, amount: bigint): string | Promise<string>;
  mine(): void | Promise<void>;
}

/** The node's side of it. */
export async function fillTokenOrder(chain: TokenChain, request: string): Promise<unknown> {
  const { id, method, params } = parseJson(request) as Readonly<Record<string, unknown>>;
  const [address, contract, amount] = params as [string, string | null, string];
  try {
    const result = await (contract === null
      ? chain.pay(address, BigInt(amount))
      : chain.mint(contract, address, BigInt(amount)));
    if (method === 'practice_fund') {
      await chain.mine();
    }
    return { jsonrpc: '2.0', id, result };
  } catch (error) {
    return { jsonrpc: '2.0', id, error: { code: -32000, message: (error as Error).message } };
  }
}

/** What a person's word does to many kinds of request at once. */
export function faultsOf<Fault>(names: readonly string[], fault: Fault): Readonly<Record<string, Fault>> {
  return Object.fromEntries(names.map((name) => [name, fault]));
}
