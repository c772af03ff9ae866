import type { CollectContext } from '../../collectors/collect_context';
import { type RecordEdit, SectionCollector } from '../../collectors/section_collector';
import { runAtOnce } from '../../collectors/steps';
import type { RecordData } from '../../format/records/record_set';
import type { SectionCodec } from '../../format/sections/section_codec';

/** A store of the app that is nothing but its records. */
export class MemoryCollector extends SectionCollector {
  /** Called when the store is read, after which the answer stands. */
  onRead: () => void = () => {};

  constructor(
    readonly codec: SectionCodec,
    readonly records: Map<string, Readonly<Record<string, unknown>>>,
  ) {
    super();
  }

  protected async read(_context: CollectContext): Promise<RecordData> {
    const held = new Map(this.records);
    this.onRead();
    return held;
  }

  protected async change(_context: CollectContext, edit: RecordEdit): Promise<void> {
    const { deleted, written } = runAtOnce(edit(new Map(this.records)));
    for (const id of deleted) {
      this.records.delete(id);
    }
    for (const { data, id } of written) {
      this.records.set(id, data);
    }
  }
}
