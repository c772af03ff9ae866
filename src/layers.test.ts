import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';

const files = ['src', 'host', 'practice', 'e2e'].flatMap((top) =>
  readdirSync(top, { recursive: true, withFileTypes: true })
    .filter(({ name }) => /(?<!\.(?:test|gallery))\.tsx?$/.test(name) && !name.startsWith('fake_'))
    .map(({ name, parentPath }) => path.posix.join(parentPath.replaceAll('\\', '/'), name))
    .filter((file) => !file.includes('/testing/')),
);

/** By file, as "src/core/coins/coin_type": the files that it can't do without. */
const uses = new Map(
  files.map((file) => {
    const names = [...readFileSync(file, 'utf8').matchAll(/ from '(#\/[^']+|\.[^']+)'/g)];
    const used = names.map(([, name = '']) =>
      name.startsWith('#/') ? `src/${name.slice(2)}` : path.posix.join(path.posix.dirname(file), name),
    );
    return [file.replace(/\.tsx?$/, ''), new Set(used)];
  }),
);

const chain = /^core\/wallet\/(?:bitcoin|bitcoin_cash|evm|monero|solana|tron|zano|zcash)$/;

/** "core/wallet", "features/send", "toolkit": what lies below is one folder's own business. */
function folderOf(file: string): string | null {
  const [tree, top = '', next = '', third = '', ...rest] = file.split('/');
  if (tree !== 'src' || next === '') {
    return null;
  }
  const isDeep = third !== '' && (top === 'core' || top === 'features');
  const chainFolder = `${top}/${next}/${third}`;
  return rest.length > 0 && chain.test(chainFolder) ? chainFolder : isDeep ? `${top}/${next}` : top;
}

const folderUses = new Map<string, Set<string>>();
for (const [file, used] of uses) {
  const from = folderOf(file);
  for (const to of [...used].map(folderOf)) {
    if (from && to && from !== to) {
      folderUses.set(from, (folderUses.get(from) ?? new Set()).add(to));
    }
  }
}

/** All that use each other, also by way of others, and what leads to them. */
function inCircles(graph: ReadonlyMap<string, ReadonlySet<string>>): string[] {
  const left = new Map(graph);
  const isFree = (name: string) => ![...(left.get(name) ?? [])].some((used) => left.has(used));
  for (let free = [...left.keys()].filter(isFree); free.length > 0; free = [...left.keys()].filter(isFree)) {
    for (const name of free) {
      left.delete(name);
    }
  }
  return [...left.keys()].sort();
}

test.each([
  ['folder', folderUses],
  ['file', uses],
])('no %s uses one that uses it, also by way of others', (_, graph) => {
  expect(inCircles(graph)).toEqual([]);
});

test('no chain uses another', () => {
  const offences = [...folderUses].flatMap(([from, used]) =>
    chain.test(from) ? [...used].filter((to) => chain.test(to)).map((to) => `${from} uses ${to}`) : [],
  );
  expect([...folderUses.keys()].filter((folder) => chain.test(folder))).toHaveLength(8);
  expect(offences).toEqual([]);
});

test('the table in "docs/architecture.md" names each folder of `core`, below those that it uses', () => {
  const [, table = ''] = readFileSync('docs/architecture.md', 'utf8').split('The folders of `core`');
  const named = [...table.matchAll(/^\| (`.*?) +\|/gm)].flatMap(([, names = '']) =>
    [...names.matchAll(/`(\w+)`/g)].map(([, name]) => `core/${name}`),
  );
  const folders = new Set(
    [...uses.keys()].map(folderOf).filter((folder) => /^core\/\w+$/.test(folder ?? '')),
  );
  expect(named.toSorted()).toEqual([...folders].sort());
  const offences = named.flatMap((folder, place) =>
    named
      .slice(place)
      .flatMap((below) => (folderUses.get(folder)?.has(below) ? `${folder} uses ${below}` : [])),
  );
  expect(offences).toEqual([]);
});
