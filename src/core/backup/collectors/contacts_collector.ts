import { CoinType } from '../../coins/coin_type';
import { Contact } from '../../contacts/contact';
import type { ContactsLocalDataSource } from '../../contacts/contacts_local_data_source';
import { contactRefusal } from '../../contacts/normalize_contact_draft';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import { contactsSection } from '../format/sections/contacts_section';
import { coinNotSupported, isCoinOfBuild1 } from './coins_of_records';
import type { CollectContext } from './collect_context';
import { type RecordEdit, SectionCollector } from './section_collector';
import { runAtOnce } from './steps';

/** The address book. What this version can't read of it stays in the file, and no other device hears of it. */
export class ContactsCollector extends SectionCollector {
  readonly codec = contactsSection;
  readonly #contacts: ContactsLocalDataSource;
  /** The ids of those with the same address or alias, now or a moment ago: thousands can't be compared with each other. */
  readonly #namesakes = new Map<string, readonly string[]>();

  constructor(contacts: ContactsLocalDataSource) {
    super();
    this.#contacts = contacts;
  }

  override keptByWriterBuild1({ data }: LiveRecord): boolean {
    return isCoinOfBuild1(data.coin);
  }

  protected async read(): Promise<RecordData> {
    return recordsOf(await this.#contacts.readAll());
  }

  protected change(_: CollectContext, edit: RecordEdit): Promise<void> {
    return this.#contacts.writeAll((stored) => {
      const records = recordsOf(stored);
      this.#namesakes.clear();
      for (const [id, data] of records) {
        this.#noteNames(id, data);
      }
      const { deleted, written } = runAtOnce(edit(records));
      if (deleted.length + written.length === 0) {
        return { contacts: stored, result: undefined };
      }
      const gone = new Set(deleted);
      const before = new Map(stored.map((json) => [idOf(json), json]));
      const news = new Map(written.map(({ data, id }) => [id, storedAs(id, data, before.get(id))]));
      const kept = stored.filter((json) => !gone.has(idOf(json))).map((json) => news.get(idOf(json)) ?? json);
      const known = new Set(stored.map(idOf));
      const added = [...news].flatMap(([id, json]) => (known.has(id) ? [] : json));
      return { contacts: [...kept, ...added], result: undefined };
    });
  }

  protected override refusal({ data, id }: LiveRecord, held: RecordData): string | null {
    const coin = CoinType.byName(String(data.coin));
    if (!coin) {
      return coinNotSupported;
    }
    const { address, alias, name } = data;
    // A new name for what stands here already is as good as before.
    const isKnown = held.get(id)?.address === address && held.get(id)?.coin === coin.name;
    const refusal = contactRefusal({
      coin,
      name: String(name),
      address: String(address),
      alias: String(alias),
    });
    if (refusal !== null && !isKnown) {
      return refusal;
    }
    // By the address, if it has one.
    const [key = ''] = namesOf(data);
    const isTwin = (other: string) => namesOf(held.get(other) ?? {}).includes(key);
    if (!held.has(id) && this.#namesakes.get(key)?.some(isTwin)) {
      return 'duplicate of a local contact';
    }
    this.#noteNames(id, data);
    return null;
  }

  #noteNames(id: string, data: JsonObject): void {
    for (const name of namesOf(data)) {
      this.#namesakes.set(name, [...(this.#namesakes.get(name) ?? []), id]);
    }
  }
}

function recordsOf(stored: readonly unknown[]): RecordData {
  return new Map(stored.map((json) => [idOf(json), dataOf(json)] as const).filter(([id]) => id !== ''));
}

/** Of one that can't be read, all that is there: the section doesn't take that, so it is left alone. */
function dataOf(json: unknown): JsonObject {
  const given = isJsonObject(json) ? json : {};
  try {
    const { address, alias, coin, createdAt, name, updatedAt } = Contact.fromJson(json);
    // One of a later version may be on a chain that this one doesn't know.
    const coinName = typeof given.coin === 'string' ? given.coin : coin.name;
    return { name, address, alias, coin: coinName, createdAtMs: createdAt, updatedAtMs: updatedAt };
  } catch {
    return given;
  }
}

function idOf(json: unknown): string {
  return isJsonObject(json) && typeof json.id === 'string' ? json.id : '';
}

/** What the section doesn't hold of a contact stays as it is here. */
function storedAs(
  id: string,
  { createdAtMs: createdAt, updatedAtMs: updatedAt, ...fields }: JsonObject,
  before: unknown,
): JsonObject {
  return { id, ...(isJsonObject(before) && before), ...fields, createdAt, updatedAt };
}

/** What nobody else on the same chain has: the address and the alias, as far as there are any. */
function namesOf({ address, alias, coin }: JsonObject): readonly string[] {
  return [address, alias && `@${alias}`.toLowerCase()].filter(Boolean).map((name) => `${coin} ${name}`);
}
