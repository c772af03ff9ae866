import { afterAll, beforeAll } from 'vitest';
import { PracticeSite } from '../../practice/sites/practice_site';

/** Pages of strangers for the tests of this file. The scripts of these are built before the first test begins. */
export function serveSite(...scripts: readonly string[]): PracticeSite {
  const site = new PracticeSite();
  beforeAll(async () => {
    await site.start();
    await Promise.all(scripts.map((script) => fetch(site.page(`/${script}.js`))));
  });
  afterAll(() => site.stop());
  return site;
}
