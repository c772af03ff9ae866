import type { LiveRecord, RecordData } from '../format/records/record_set';
import type { WalletIdentityMap } from '../seeds/wallet_identity_map';
import type { CollectContext } from './collect_context';
import { type RecordEdit, SectionCollector } from './section_collector';
import { runAtOnce } from './steps';

/** For a store in memory, whose reads show each change at once. */
export abstract class InstantStoreCollector extends SectionCollector {
  protected abstract held(context: CollectContext): RecordData;

  /** Has changed the store before it waits for anything, as `delete` has. */
  protected abstract write(record: LiveRecord, identities: WalletIdentityMap): Promise<unknown>;
  protected abstract delete(recordId: string, identities: WalletIdentityMap): Promise<void>;

  protected async read(context: CollectContext): Promise<RecordData> {
    return this.held(context);
  }

  protected async change(context: CollectContext, edit: RecordEdit): Promise<void> {
    const { deleted, written } = runAtOnce(edit(this.held(context)));
    await Promise.all([
      ...deleted.map((id) => this.delete(id, context.identities)),
      ...written.map((record) => this.write(record, context.identities)),
    ]);
  }
}
