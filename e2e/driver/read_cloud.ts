import { AccountKeyset } from '#/core/backup/format/account_keyset';
import { GenerationOpener } from '#/core/backup/format/generation_opener';
import { decodeJsonBytes } from '#/core/backup/format/json/decode_json_bytes';
import { seedsSection } from '#/core/backup/format/sections/seeds_section';
import type { CoinName } from '#/core/coins/coin_type';
import { CloudFolder } from '../../host/cloud/cloud_folder';
import { cloudPassword } from './app';

/** The chains whose phrases somebody finds who has the folder and its password, in whatever lies there. */
export async function phrasesInCloud(folder: string): Promise<CoinName[]> {
  const cloud = new CloudFolder({ folder, password: cloudPassword, writer: 'reader' });
  const keysets: AccountKeyset[] = [];
  for (const { stableId } of await cloud.list('keyset')) {
    const { bytes } = await cloud.fetch('keyset', stableId);
    keysets.push(AccountKeyset.fromStorageJson(decodeJsonBytes(bytes)));
  }
  const coins = new Set<CoinName>();
  for (const { digest, stableId: id } of await cloud.list('generation')) {
    const { bytes } = await cloud.fetch('generation', id);
    const opened = await GenerationOpener.open({ bytes, digest, id }, keysets);
    if (opened.verdict === 'verified') {
      for (const { coin } of seedsSection.entries(opened.payload.sectionOrEmpty(seedsSection))) {
        coins.add(coin as CoinName);
      }
    }
  }
  return [...coins].sort();
}
