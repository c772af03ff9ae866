import type { Bench } from './bench';
import { withPage } from './with_page';

export default [
  {
    name: 'A new phone reading 500 backups',
    unit: 'ms',
    allowed: 5_000,
    run: async () => (await readAccount()).took,
  },
  {
    name: 'Longest time without a frame meanwhile',
    unit: 'ms',
    allowed: 50,
    run: async () => (await readAccount()).longest,
  },
] satisfies Bench[];

function readAccount() {
  return withPage('backup_page', (page) =>
    page.evaluate(() => window.readAccount?.() ?? Promise.reject(new Error('no page'))),
  );
}
