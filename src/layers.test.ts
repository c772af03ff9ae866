import { expect, test } from 'vitest';

const sources = import.meta.glob<string>(
  ['./**/*.{ts,tsx}', '!./**/*.{test,gallery}.{ts,tsx}', '!./**/testing/**', '!./**/fake_*'],
  { query: '?raw', import: 'default', eager: true },
);

/** "core/wallet", "features/send", "toolkit": what lies below is one folder's own business. */
function folderOf(path: string): string | null {
  const [top = '', next = '', ...rest] = path.split('/');
  if (next === '') {
    return null;
  }
  return rest.length > 0 && (top === 'core' || top === 'features') ? `${top}/${next}` : top;
}

function folderUses(): Map<string, Set<string>> {
  const uses = new Map<string, Set<string>>();
  for (const [file, text] of Object.entries(sources)) {
    const from = folderOf(file.slice(2));
    for (const [, name = ''] of text.matchAll(/ from '(#\/[^']+|\.[^']+)'/g)) {
      const path = name.startsWith('#/')
        ? name.slice(2)
        : new URL(name, `x:/${file.slice(2)}`).pathname.slice(1);
      const to = folderOf(path);
      if (from && to && from !== to) {
        uses.set(from, (uses.get(from) ?? new Set()).add(to));
      }
    }
  }
  return uses;
}

test('no folder uses one that uses it, also by way of others', () => {
  const left = folderUses();
  const isFree = (folder: string) => ![...(left.get(folder) ?? [])].some((used) => left.has(used));
  for (let free = [...left.keys()].filter(isFree); free.length > 0; free = [...left.keys()].filter(isFree)) {
    for (const folder of free) {
      left.delete(folder);
    }
  }
  expect([...left.keys()].sort()).toEqual([]);
});
