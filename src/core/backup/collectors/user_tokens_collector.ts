import { Asset } from '../../assets/asset';
import type { AssetRegistry } from '../../assets/asset_registry';
import { tokenChains } from '../../assets/token_chains';
import type { UserTokenStore } from '../../assets/user_token_store';
import type { JsonObject } from '../../utils/json_object';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import { userTokensSection } from '../format/sections/app_setting_sections';
import { InstantStoreCollector } from './instant_store_collector';

/** The tokens that the user added by their address. */
export class UserTokensCollector extends InstantStoreCollector {
  readonly codec = userTokensSection;
  readonly #tokens: UserTokenStore;
  readonly #registry: Pick<AssetRegistry, 'learn'>;

  constructor(tokens: UserTokenStore, registry: Pick<AssetRegistry, 'learn'>) {
    super();
    this.#tokens = tokens;
    this.#registry = registry;
  }

  override keptByWriterBuild1({ data }: LiveRecord): boolean {
    return data.chain === 'ethereum';
  }

  /** One that can't be read stays as it is: the section refuses it, and then it isn't taken for deleted. */
  protected held(): RecordData {
    return new Map<string, JsonObject>([
      ...this.#tokens.unreadableIds.map((id) => [id, {}] as const),
      ...this.#tokens.allNetworks
        .filter(({ contract, network }) => contract && network)
        .map(
          ({ chain, contract, decimals, id, name, network, ticker }) =>
            [id, { chain, network, ticker, name, decimals, contract }] as const,
        ),
    ]);
  }

  protected override refusal({ data }: LiveRecord): string | null {
    return tokenChains.some((chain) => chain === data.chain) ? null : 'chain not supported by this build';
  }

  protected override isSettled(_: LiveRecord, held: JsonObject | null): boolean {
    return held !== null;
  }

  protected write({ data, id }: LiveRecord): Promise<void> {
    const token = new Asset({
      id,
      ticker: String(data.ticker),
      name: String(data.name),
      decimals: Number(data.decimals),
      chain: String(data.chain),
      network: String(data.network),
      contract: String(data.contract),
    });
    this.#registry.learn([token]);
    return this.#tokens.add(token);
  }

  protected delete(recordId: string): Promise<void> {
    return this.#tokens.remove(recordId);
  }
}
