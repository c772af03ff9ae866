/*
 * Asks a node about token contracts and about the calls made inside transactions. Token facts come
 * from three read-only contract calls and are remembered by address, while inner calls are traced
 * anew for each question. Everything goes through the one runner given at construction.
 */
import { decodeAbiString } from '#/core/wallet/accounts/abi_answers';
import {
  erc20DecimalsCallData,
  erc20NameCallData,
  erc20SymbolCallData,
} from '#/core/wallet/accounts/erc20_call_data';

export interface ContractRunner {
  call(method: string, ...params: readonly unknown[]): Promise<unknown>;
}

interface TokenFacts {
  readonly symbol: string;
  readonly name: string;
  readonly decimals: number;
}

interface Trace {
  readonly action: { readonly from: string; readonly to?: string; readonly value?: string };
  readonly traceAddress: readonly number[];
}

/** What indexers learn from the program that runs the contracts. Addresses come as "0x" and 40 digits. */
export class ContractFacts {
  readonly #runner: ContractRunner;
  readonly #tokens = new Map<string, Promise<TokenFacts>>();

  constructor(runner: ContractRunner) {
    this.#runner = runner;
  }

  /** Each token is asked once. */
  token(address: string): Promise<TokenFacts> {
    // The promise is kept, not its result, so a second question that comes while the first is
    // still being answered shares its calls. The key is the address as spelled.
    const known = this.#tokens.get(address) ?? this.#readToken(address);
    this.#tokens.set(address, known);
    return known;
  }

  /** The calls that contracts made during a transaction. */
  async innerCalls(hash: string) {
    const traces = (await this.#runner.call('trace_transaction', hash)) as readonly Trace[];
    // An empty `traceAddress` marks the transaction's own call, which isn't an inner one; the
    // first call below it has [0]. Traces without a recipient are dropped, and a missing value
    // counts as zero.
    return traces.flatMap(({ action: { from, to, value = '0x0' }, traceAddress }) =>
      traceAddress.length > 0 && to ? { from, to, value: BigInt(value) } : [],
    );
  }

  async #readToken(address: string): Promise<TokenFacts> {
    const ask = async (data: string) =>
      String(await this.#runner.call('eth_call', { to: address, data }, 'latest'));
    // The decimals come as one hexadecimal word, which `Number` reads directly: "0x…06" becomes 6.
    // A text that can't be decoded becomes an empty one.
    return {
      symbol: decodeAbiString(await ask(erc20SymbolCallData)) ?? '',
      name: decodeAbiString(await ask(erc20NameCallData)) ?? '',
      decimals: Number(await ask(erc20DecimalsCallData)),
    };
  }
}
