import { InstantStoreCollector } from '../../collectors/instant_store_collector';
import type { LiveRecord, RecordData } from '../../format/records/record_set';
import type { SectionCodec } from '../../format/sections/section_codec';

/** A store of the app that is nothing but its records. */
export class MemoryCollector extends InstantStoreCollector {
  /** Called when the store was read, for the user who types at that moment. */
  onRead: () => void = () => {};
  onWritten: () => void = () => {};

  constructor(
    readonly codec: SectionCodec,
    readonly records: Map<string, Readonly<Record<string, unknown>>>,
  ) {
    super();
  }

  protected override async read(): Promise<RecordData> {
    const held = this.held();
    this.onRead();
    return held;
  }

  protected held(): RecordData {
    return new Map(this.records);
  }

  protected async write({ data, id }: LiveRecord): Promise<void> {
    this.records.set(id, data);
    this.onWritten();
  }

  protected async delete(id: string): Promise<void> {
    this.records.delete(id);
  }
}
