import type { CoinType } from '../coins/coin_type';
import type { AppPreferences, StoredKey } from '../preferences/stored_keys';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import { errorType } from '../utils/error_type';
import type { JsonObject } from '../utils/json_object';
import { AppLogger } from '../utils/logger';
import type { Asset } from './asset';
import { readStoredAssets } from './read_stored_assets';
import { tokenChains } from './token_chains';
import { userTokenRefusal } from './user_token_refusal';

interface ChainTokens {
  readonly byId: Map<string, Asset>;
  /** Also those that don't belong here. They stay as they are stored. */
  unreadable: readonly JsonObject[];
}

/** The tokens that the user of the profile added by their address. */
export class UserTokenStore implements ProfileBound {
  readonly #preferences: AppPreferences;
  readonly #onLost: () => Promise<void>;
  /** By the name of the chain; there is an entry for every chain that has such tokens. */
  #tokens: ReadonlyMap<string, ChainTokens> = new Map();

  /** `onLost` is called before a damaged list begins anew, and notes it before it waits. */
  constructor(preferences: AppPreferences, onLost: () => Promise<void> = async () => {}) {
    this.#preferences = preferences;
    this.#onLost = onLost;
    this.#load();
  }

  async resetForProfile(): Promise<void> {
    this.#load();
  }

  /** The tokens of all chains, of test networks too. */
  get allNetworks(): readonly Asset[] {
    return [...this.#tokens.values()].flatMap(({ byId }) => [...byId.values()]);
  }

  /** The ids of tokens that nobody can use. */
  get unreadableIds(): readonly string[] {
    return [...this.#tokens.values()].flatMap(({ unreadable }) =>
      unreadable.flatMap(({ id }) => (typeof id === 'string' ? id : [])),
    );
  }

  tokensFor(coin: CoinType): readonly Asset[] {
    return this.allNetworks.filter(({ chain, network }) => chain === coin.name && network === 'mainnet');
  }

  contains(id: string): boolean {
    return this.allNetworks.some((token) => token.id === id);
  }

  /** They take the places of tokens with the same ids. Throws when there is a `userTokenRefusal` for one. */
  async add(...added: readonly Asset[]): Promise<void> {
    const refusal = added.map(userTokenRefusal).find((reason) => reason !== null);
    if (refusal) {
      throw new RangeError(`token: ${refusal}`);
    }
    const changed = [...this.#tokens].filter(([chain]) => added.some((token) => token.chain === chain));
    for (const [chain, tokens] of changed) {
      const news = new Map(added.filter((token) => token.chain === chain).map((token) => [token.id, token]));
      for (const [id, token] of news) {
        tokens.byId.set(id, token);
      }
      tokens.unreadable = tokens.unreadable.filter(({ id }) => !news.has(String(id)));
    }
    await Promise.all(changed.map(([chain, tokens]) => this.#store(chain, tokens)));
  }

  async remove(...ids: readonly string[]): Promise<void> {
    const changed = [...this.#tokens].filter(
      ([, { byId }]) => ids.filter((id) => byId.delete(id)).length > 0,
    );
    await Promise.all(changed.map(([chain, tokens]) => this.#store(chain, tokens)));
  }

  #load(): void {
    this.#tokens = new Map(tokenChains.map((chain) => [chain, this.#read(chain)]));
  }

  #read(chain: string): ChainTokens {
    const { assets, isIncomplete, unreadable } = readStoredAssets(
      this.#preferences.getString(keyOf(chain)),
      `UserTokenStore: unreadable stored ${chain} tokens`,
    );
    const stored = assets.map((token) => token.copyWith({ chain }));
    const usable = stored.filter((token) => userTokenRefusal(token) === null);
    const others = stored.filter((token) => !usable.includes(token)).map(recordOf);
    const tokens = {
      byId: new Map(usable.map((token) => [token.id, token])),
      unreadable: [...unreadable, ...others],
    };
    if (isIncomplete) {
      void this.#beginAnew(chain, tokens);
    }
    return tokens;
  }

  /** With what is left. Both show at once: the backup would take the missing tokens for deleted ones. */
  async #beginAnew(chain: string, tokens: ChainTokens): Promise<void> {
    try {
      await Promise.all([this.#onLost(), this.#store(chain, tokens)]);
    } catch (error) {
      AppLogger.w(`UserTokenStore: the damaged list stays for now (${errorType(error)})`);
    }
  }

  #store(chain: string, { byId, unreadable }: ChainTokens): Promise<void> {
    const records = [...byId.values()].map(recordOf);
    return this.#preferences.setString(keyOf(chain), JSON.stringify([...records, ...unreadable]));
  }
}

/** The chain is in the key already. */
function recordOf(token: Asset): JsonObject {
  return { ...token.toJSON(), chain: undefined };
}

function keyOf(chain: string): StoredKey {
  return `user_tokens_${chain}`;
}

export const userTokenStoreToken = boundServiceToken<UserTokenStore>('UserTokenStore');
