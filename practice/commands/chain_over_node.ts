/*
 * Lets services that need a chain use a practice node through the same orders that the command
 * line gives. Amounts come in as atomic units and leave as decimal text, and a contract's address
 * becomes a ticker. The practice chain is looked up by name at each call, so an unknown name
 * refuses only when a method is used.
 */
import { contractTokenSpecFor } from '#/core/assets/contract_token_spec';
import { nativeAsset } from '#/core/assets/native_asset';
import type { CoinType } from '#/core/coins/coin_type';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import type { ContractChain } from '../services/contract_chain';
import type { PayingChain } from '../services/paying_chain';
import { practiceChains } from './practice_chains';

/** The chain of a coin behind the practice node that a person runs. `name` is the one that the command takes. */
export function chainOverNode(coin: CoinType, name: string): PayingChain & ContractChain {
  const load = async () => {
    const chain = await practiceChains[name]?.();
    return chain ?? Promise.reject(new EngineRefusal(`There is no practice chain "${name}".`));
  };
  const pay = async (address: string, amount: bigint, contract: string | null) => {
    const tokens = contractTokenSpecFor(coin)?.builtInTokens ?? [];
    // A null contract means the coin itself. Otherwise the token has to be among those built in
    // for this coin.
    const asset = contract === null ? nativeAsset(coin) : tokens.find((token) => token.contract === contract);
    if (!asset) {
      throw new EngineRefusal(`There is no token ${contract} on this chain.`);
    }
    const { decimals, ticker } = asset;
    const chain = await load();
    // With 8 decimals, 150000000n is ordered as "1.5".
    const order = { address, amount: atomicToDecimal(amount, decimals), details: [ticker] };
    return (await chain.pay(order)).txId;
  };
  return {
    received: async (address) => (await load()).received(address),
    pay: (address, amount) => pay(address, amount, null),
    mint: (contract, address, amount) => pay(address, amount, contract),
    putContract: async (...order) => (await load()).contracts?.putContract(...order),
    // A chain without contracts gives an empty list.
    logsOf: async (address) => (await (await load()).contracts?.logsOf(address)) ?? [],
  };
}
