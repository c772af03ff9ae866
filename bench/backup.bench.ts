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
  {
    name: 'Opening a backup file of 30 MB',
    unit: 'ms',
    allowed: 3_000,
    run: async () => (await openLargeFile()).took,
  },
  {
    name: 'Longest time without a frame meanwhile',
    unit: 'ms',
    allowed: 50,
    run: async () => (await openLargeFile()).longest,
  },
  {
    name: 'Backing up one more of 10,500 notes, recipients and contacts',
    unit: 'ms',
    allowed: 3_000,
    run: async () => (await backUpNotes()).publish.took,
  },
  {
    name: 'Longest time without a frame meanwhile',
    unit: 'ms',
    allowed: 50,
    run: async () => (await backUpNotes()).publish.longest,
  },
  {
    name: 'Looking for news with so many',
    unit: 'ms',
    allowed: 300,
    run: async () => (await backUpNotes()).look.took,
  },
] satisfies Bench[];

function readAccount() {
  return withPage('backup_page', (page) =>
    page.evaluate(() => window.readAccount?.() ?? Promise.reject(new Error('no page'))),
  );
}

function openLargeFile() {
  return withPage('backup_page', (page) =>
    page.evaluate(() => window.openLargeFile?.() ?? Promise.reject(new Error('no page'))),
  );
}

function backUpNotes() {
  return withPage('backup_page', (page) =>
    page.evaluate(() => window.backUpNotes?.() ?? Promise.reject(new Error('no page'))),
  );
}
