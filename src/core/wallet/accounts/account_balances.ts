import type { Asset } from '../../assets/asset';
import type { AssetBalance } from '../../assets/asset_balance';

/** By asset id, the chain's own coin first. */
export type BalanceMap = ReadonlyMap<string, AssetBalance>;

export interface AccountBalancesParts<Node> {
  readonly tokenCatalog: () => readonly Asset[];
  /** Whether the wallet is open and still at this node. */
  readonly isCurrent: (node: Node) => boolean;
}

interface Reading<Node> {
  readonly node: Node;
  readonly tokens: readonly Asset[];
  readonly result: Promise<BalanceMap>;
}

/** The balances of one account as they were last read. Who asks while they are being read waits for the same answers. */
export abstract class AccountBalances<Node> {
  readonly #parts: AccountBalancesParts<Node>;
  #latest: BalanceMap | null = null;
  #reading: Reading<Node> | null = null;

  constructor(parts: AccountBalancesParts<Node>) {
    this.#parts = parts;
  }

  /** Null until they were read; another map after each read. */
  get latest(): BalanceMap | null {
    return this.#latest;
  }

  protected abstract read(node: Node, address: string, tokens: readonly Asset[]): Promise<BalanceMap>;

  /** Takes the place of what was known. */
  protected replace(balances: BalanceMap): void {
    this.#latest = balances;
  }

  /** Asks the node only while a token of the catalogue has never been read. */
  async get(node: Node, address: string): Promise<BalanceMap> {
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

  async refresh(node: Node, address: string): Promise<BalanceMap> {
    const tokens = this.#parts.tokenCatalog();
    const reading = { node, tokens, result: this.#readCurrent(node, address, tokens) };
    this.#reading = reading;
    try {
      return await reading.result;
    } finally {
      if (this.#reading === reading) {
        this.#reading = null;
      }
    }
  }

  async #readCurrent(node: Node, address: string, tokens: readonly Asset[]): Promise<BalanceMap> {
    const balances = await this.read(node, address, tokens);
    if (this.#parts.isCurrent(node)) {
      this.replace(balances);
    }
    return balances;
  }
}
