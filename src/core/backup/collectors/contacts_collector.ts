import { CoinType } from '../../coins/coin_type';
import { Contact } from '../../contacts/contact';
import type { ContactsLocalDataSource } from '../../contacts/contacts_local_data_source';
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
      const { deleted, written } = runAtOnce(edit(recordsOf(stored)));
      if (deleted.length + written.length === 0) {
        return { contacts: stored, result: undefined };
      }
      const gone = new Set(deleted);
      const news = new Map(written.map(({ data, id }) => [id, contactOf(id, data).toJSON()]));
      const kept = stored.filter((json) => !gone.has(idOf(json))).map((json) => news.get(idOf(json)) ?? json);
      const known = new Set(stored.map(idOf));
      const added = [...news.values()].filter(({ id }) => !known.has(id));
      return { contacts: [...kept, ...added], result: undefined };
    });
  }

  protected override refusal({ data, id }: LiveRecord, held: RecordData): string | null {
    if (!CoinType.byName(String(data.coin))) {
      return coinNotSupported;
    }
    return !held.has(id) && [...held.values()].some((other) => isTwin(data, other))
      ? 'duplicate of a local contact'
      : null;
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

function contactOf(
  id: string,
  { address, alias, coin, createdAtMs, name, updatedAtMs }: JsonObject,
): Contact {
  return new Contact({
    id,
    name: String(name),
    address: String(address),
    alias: String(alias),
    createdAt: Number(createdAtMs),
    updatedAt: Number(updatedAtMs),
    coin: Contact.coinFromName(String(coin)),
  });
}

/** Two contacts of a coin with one address, or without addresses and with one alias. */
function isTwin({ address, alias, coin }: JsonObject, other: JsonObject): boolean {
  return (
    coin === other.coin &&
    (address === ''
      ? String(alias).toLowerCase() === String(other.alias).toLowerCase()
      : address === other.address)
  );
}
