import { Asset } from '../../assets/asset';
import type { AssetRegistry } from '../../assets/asset_registry';
import { userTokenRefusal } from '../../assets/user_token_refusal';
import type { UserTokenStore } from '../../assets/user_token_store';
import type { JsonObject } from '../../utils/json_object';
import type { BackupRecord } from '../format/records/backup_record';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import { userTokensSection } from '../format/sections/app_setting_sections';
import type { CollectContext } from './collect_context';
import { type RecordEdit, SectionCollector } from './section_collector';
import { runAtOnce } from './steps';

/** The tokens that the user added by their address. */
export class UserTokensCollector extends SectionCollector {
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

  protected async read(): Promise<RecordData> {
    return this.#held;
  }

  protected async change(_: CollectContext, edit: RecordEdit): Promise<void> {
    const { deleted, written } = runAtOnce(edit(this.#held));
    const tokens = written.map(tokenOf);
    this.#registry.learn(tokens);
    // All at once: each write is one of the whole list.
    await Promise.all([this.#tokens.remove(...deleted), this.#tokens.add(...tokens)]);
  }

  protected override refusal(record: LiveRecord): string | null {
    return userTokenRefusal(tokenOf(record));
  }

  /** One that the app has itself by now is no longer among the user's own, who hasn't deleted it. */
  protected override isOurs({ data, id }: BackupRecord): boolean {
    return !data || userTokenRefusal(tokenOf({ data, id })) === null;
  }

  protected override isSettled(_: LiveRecord, held: JsonObject | null): boolean {
    return held !== null;
  }

  /** One that can't be read stays as it is: the section refuses it, and then it isn't taken for deleted. */
  get #held(): RecordData {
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
}

function tokenOf({ data, id }: Pick<LiveRecord, 'data' | 'id'>): Asset {
  return new Asset({
    id,
    ticker: String(data.ticker),
    name: String(data.name),
    decimals: Number(data.decimals),
    chain: String(data.chain),
    network: String(data.network),
    contract: String(data.contract),
  });
}
