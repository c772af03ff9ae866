import { existsSync } from 'node:fs';
import { BaseSequencer } from 'vitest/node';

/** Files of whole-app tests that run for more than twenty seconds, the longest ones first. */
const longest = [
  'duress',
  'duress_payments',
  'payments/random_runs',
  'ethereum_wallets',
  'tron_wallets',
  'home',
  'send',
  'duress_late_work',
  'solana_wallets',
  'kills',
  'staking',
  'security',
  'node_trouble_of_bitcoin',
  'node_trouble_of_ethereum',
  'bitcoin_wallets',
  'bitcoin_payments',
  'shared_notes',
  'returning_user',
  'newcomer',
  'zcash_wallets',
  'lost_payments_of_accounts',
  'lost_payments_of_engines',
  'lost_payments_of_coins',
  'aliases',
  'settings',
  'gallery_320',
  'gallery_360',
  'gallery_412',
].map((name) => `/e2e/${name}.test.ts`);

/**
 * Nothing runs beside a long file that comes last. Vitest remembers how long each one took, but in a fresh clone it goes
 * by their sizes, which tell nothing of these.
 */
export class LongestFirst extends BaseSequencer {
  /**
   * @override
   * @param {import('vitest/node').TestSpecification[]} files
   */
  async sort(files) {
    const lost = longest.filter((file) => !existsSync(new URL(`..${file}`, import.meta.url)));
    if (lost.length > 0) {
      throw new Error(`"scripts/longest_first.mjs" names what is not there: ${lost}`);
    }
    /** @param {import('vitest/node').TestSpecification} file */
    const place = ({ moduleId }) =>
      longest.findIndex((file) => moduleId.endsWith(file)) + 1 || longest.length + 1;
    return (await super.sort(files)).sort((a, b) => place(a) - place(b));
  }
}
