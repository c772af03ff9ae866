import type { CoinType } from '../coins/coin_type';
import type { AppPreferences, StoredKey } from '../preferences/stored_keys';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import type { Asset } from './asset';
import { readStoredAssets } from './read_stored_assets';
import { tokenChains } from './token_chains';

type TokensById = Map<string, Asset>;

/** The tokens that the user of the profile added by their address. */
export class UserTokenStore implements ProfileBound {
  readonly #preferences: AppPreferences;
  /** By the name of the chain; there is an entry for every chain that has such tokens. */
  #tokens: ReadonlyMap<string, TokensById> = new Map();

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
    this.#load();
  }

  async resetForProfile(): Promise<void> {
    this.#load();
  }

  /** The tokens of all chains, of test networks too. */
  get allNetworks(): readonly Asset[] {
    return [...this.#tokens.values()].flatMap((tokens) => [...tokens.values()]);
  }

  tokensFor(coin: CoinType): readonly Asset[] {
    return this.allNetworks.filter(({ chain, network }) => chain === coin.name && network === 'mainnet');
  }

  contains(id: string): boolean {
    return this.allNetworks.some((token) => token.id === id);
  }

  /** Takes the place of a token with the same id. */
  async add(token: Asset): Promise<void> {
    const chain = token.chain ?? '';
    const tokens = this.#tokens.get(chain);
    if (!tokens) {
      throw new RangeError(`token.chain: not a token chain: "${chain}"`);
    }
    tokens.set(token.id, token);
    await this.#store(chain, tokens);
  }

  async remove(id: string): Promise<void> {
    for (const [chain, tokens] of this.#tokens) {
      if (tokens.delete(id)) {
        return this.#store(chain, tokens);
      }
    }
  }

  #load(): void {
    this.#tokens = new Map(tokenChains.map((chain) => [chain, this.#read(chain)]));
  }

  #read(chain: string): TokensById {
    const stored = readStoredAssets(
      this.#preferences.getString(keyOf(chain)),
      `UserTokenStore: unreadable stored ${chain} tokens`,
    );
    return new Map(stored.map((token) => [token.id, token.copyWith({ chain })]));
  }

  /** The chain is in the key already. */
  #store(chain: string, tokens: TokensById): Promise<void> {
    const records = [...tokens.values()].map((token) => ({ ...token.toJSON(), chain: undefined }));
    return this.#preferences.setString(keyOf(chain), JSON.stringify(records));
  }
}

function keyOf(chain: string): StoredKey {
  return `user_tokens_${chain}`;
}

export const userTokenStoreToken = boundServiceToken<UserTokenStore>('UserTokenStore');
