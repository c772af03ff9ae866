import type { DeviceClock } from '#/platform/clock/device_clock';
import type { Asset } from '../../assets/asset';
import type { AssetBalance } from '../../assets/asset_balance';
import { AppLogger } from '../../utils/logger';

/** By asset id, the chain's own coin first. */
export type BalanceMap = ReadonlyMap<string, AssetBalance>;

/** After that, one token that no node can read hides the others no longer. */
const patienceMs = 120_000;
/** Whoever reads again later than that was in the background or without a network, and begins anew. */
const longestPauseMs = 60_000;

export interface AccountBalancesParts<Node> {
  readonly clock: DeviceClock;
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
  /** Of tokens, as they were last told, and for which question. The one that was told last is at the end. */
  readonly #amounts = new Map<string, { readonly amount: bigint; readonly from: number }>();
  #reading: Reading<Node> | null = null;
  /** How often all were asked for, and which of these times `latest` is from. */
  #asked = 0;
  #latestFrom = 0;
  /** When a single token first kept all others from being read, and when it last did. */
  #silence: { readonly since: number; readonly until: number } | null = null;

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

  /**
   * What there is of each token: what `ask` gives, or else the same as before. It gives null when the contract has no answer,
   * and throws when the node has none. That fails for a token that was never read, because a zero looks like lost money.
   */
  protected async amountsOf(
    tokens: readonly Asset[],
    ask: (token: Asset) => Promise<bigint | null>,
  ): Promise<ReadonlyMap<Asset, bigint>> {
    // Many nodes answer only so many questions at once. Those that were answered longest ago go first.
    const places = new Map([...this.#amounts.keys()].map((id, place) => [id, place]));
    const placeOf = ({ id }: Asset) => places.get(id) ?? -1;
    const inTurn = tokens.toSorted((one, other) => placeOf(one) - placeOf(other));
    const amounts = new Map(
      await Promise.all(inTurn.map(async (token) => [token, await this.#amountOf(token, ask)] as const)),
    );
    return new Map(tokens.map((token) => [token, amounts.get(token) ?? 0n]));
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

  async #amountOf(token: Asset, ask: (token: Asset) => Promise<bigint | null>): Promise<bigint> {
    const { chainCoin, id, ticker } = token;
    const from = this.#asked;
    const answer = await ask(token).catch((error) => {
      AppLogger.d(`${chainCoin?.displayName}: balanceOf(${ticker}) failed: ${error}`);
      if (!this.#amounts.has(id) && this.#staysPatient()) {
        throw error;
      }
      return undefined;
    });
    const known = this.#amounts.get(id);
    if (known && (answer === undefined || from < known.from)) {
      return known.amount; // And stays where it is in the order.
    }
    const amount = answer ?? known?.amount ?? 0n;
    this.#amounts.delete(id);
    this.#amounts.set(id, { amount, from });
    return amount;
  }

  #staysPatient(): boolean {
    const now = this.#parts.clock.elapsed();
    const known = this.#silence;
    const since = known && now - known.until < longestPauseMs ? known.since : now;
    this.#silence = { since, until: now };
    return now - since < patienceMs;
  }

  async #readCurrent(node: Node, address: string, tokens: readonly Asset[]): Promise<BalanceMap> {
    this.#asked += 1;
    const asked = this.#asked;
    const balances = await this.read(node, address, tokens);
    if (!this.#parts.isCurrent(node)) {
      return balances;
    }
    this.#silence = null;
    if (this.#latest && asked < this.#latestFrom) {
      return this.#latest; // Coins that came meanwhile would go again.
    }
    this.#latestFrom = asked;
    this.replace(balances);
    return balances;
  }
}
