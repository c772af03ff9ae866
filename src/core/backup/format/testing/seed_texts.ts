import { isJsonMap } from '../json/is_json_map';
import { parseBackupJson } from '../json/parse_backup_json';
import { decodeSeedEntry } from '../seeds/decode_seed_entry';
import { SeedRecord } from '../seeds/seed_record';
import { replaced } from './replaced';
import vectors from './seeds.json';

const texts = new Map(vectors.records.map(({ coin, record }) => [coin, record]));

/** The record of a capture, as text. */
export function seedText(coin: string): string {
  return texts.get(coin) ?? missing(coin);
}

/** Puts the records into a text that names them, such as "<zano>". */
export function withSeeds(text: string): string {
  return text.replace(/<(renamed )?(\w+)>/g, (_, renamed, coin) =>
    renamed
      ? replaced(seedText(coin), [['"displayName":"Ethereum"', '"displayName":"New name"']])
      : seedText(coin),
  );
}

/** The record that such a text stands for. */
export function seedRecord(text: string): SeedRecord {
  const json = parseBackupJson(withSeeds(text));
  const entry = isJsonMap(json) ? decodeSeedEntry(json) : null;
  return entry instanceof SeedRecord ? entry : missing(text);
}

function missing(what: string): never {
  throw new RangeError(`no record of ${what}`);
}
