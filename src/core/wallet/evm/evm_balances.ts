import type { Asset } from '../../assets/asset';
import type { EvmNode } from './evm_node';
import { type EvmBalanceMap, readEvmBalances } from './read_evm_balances';

interface EvmBalancesParts {
  readonly tokenCatalog: () => readonly Asset[];
  /** Whether the wallet is open and still at this node. */
  readonly isCurrent: (node: EvmNode) => boolean;
}

interface Reading {
  readonly node: EvmNode;
  readonly tokens: readonly Asset[];
  readonly result: Promise<EvmBalanceMap>;
}

/** The balances of one account as they were last read. */
export class EvmBalances {
  readonly #parts: EvmBalancesParts;
  #latest: EvmBalanceMap | null = null;
  #reading: Reading | null = null;

  constructor(parts: EvmBalancesParts) {
    this.#parts = parts;
  }

  /** Null until they were read; another map after each read. */
  get latest(): EvmBalanceMap | null {
    return this.#latest;
  }

  /** Asks the node only while a token of the catalogue has never been read. */
  async get(node: EvmNode, address: string): Promise<EvmBalanceMap> {
    const tokens = this.#parts.tokenCatalog();
    const latest = this.#latest;
    if (latest && tokens.every(({ id }) => latest.has(id))) {
      return latest;
    }
    const reading = this.#reading;
    const isTheSame =
      reading?.node === node && tokens.every(({ id }) => reading.tokens.some((token) => token.id === id));
    return isTheSame ? reading.result : this.refresh(node, address);
  }

  async refresh(node: EvmNode, address: string): Promise<EvmBalanceMap> {
    const tokens = this.#parts.tokenCatalog();
    const reading = { node, tokens, result: this.#read(node, address, tokens) };
    this.#reading = reading;
    try {
      return await reading.result;
    } finally {
      if (this.#reading === reading) {
        this.#reading = null;
      }
    }
  }

  async #read(node: EvmNode, address: string, tokens: readonly Asset[]): Promise<EvmBalanceMap> {
    const rpc = await node.onMainnet();
    const balances = await readEvmBalances(rpc, { address, tokens, known: this.#latest });
    if (this.#parts.isCurrent(node)) {
      this.#latest = balances;
    }
    return balances;
  }
}
