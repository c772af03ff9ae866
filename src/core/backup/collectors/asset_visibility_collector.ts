import { AssetVisibilityService } from '../../assets/asset_visibility_service';
import type { BackupRecord } from '../format/records/backup_record';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import { assetVisibilitySection } from '../format/sections/app_setting_sections';
import type { CollectContext } from './collect_context';
import { type RecordEdit, SectionCollector } from './section_collector';
import { runAtOnce } from './steps';

/** Which assets the user shows or hides, where that isn't what every device does by itself. */
export class AssetVisibilityCollector extends SectionCollector {
  readonly codec = assetVisibilitySection;
  readonly #visibility: AssetVisibilityService;

  constructor(visibility: AssetVisibilityService) {
    super();
    this.#visibility = visibility;
  }

  protected async read(): Promise<RecordData> {
    return this.#held;
  }

  /** All at once: each write is one of the whole lists. */
  protected async change(_: CollectContext, edit: RecordEdit): Promise<void> {
    const { deleted, written } = runAtOnce(edit(this.#held));
    await this.#visibility.decide([
      ...deleted.map((id) => [id, null] as const),
      ...written.map(({ data, id }) => [id, data.state === 'enabled'] as const),
    ]);
  }

  get #held(): RecordData {
    const { disabled, enabled } = this.#visibility;
    const shown = [...enabled].filter((id) => !AssetVisibilityService.isOnByDefault(id));
    const withState = (ids: Iterable<string>, state: string) =>
      [...ids].map((id) => [id, { state }] as const);
    return new Map([...withState(shown, 'enabled'), ...withState(disabled, 'disabled')]);
  }

  protected override isSettled({ data, id }: LiveRecord): boolean {
    const { disabled, enabled } = this.#visibility;
    const wanted = data.state === 'enabled' ? enabled : disabled;
    return AssetVisibilityService.isAlwaysOn(id) || wanted.has(id);
  }

  /** What is shown by default here may be the user's own choice in another version. */
  protected override isOurs({ data, id }: BackupRecord): boolean {
    return !AssetVisibilityService.isOnByDefault(id) || data?.state !== 'enabled';
  }
}
