/*
 * Checks that the lists in storedKeys neither repeat a key nor let one scope claim another's.
 */
import { expect, test } from 'vitest';
import { storedKeys } from './stored_keys';

test('every key is listed once', () => {
  const names = Object.values(storedKeys).flat();
  expect(names).toEqual([...new Set(names)]);
});

test('no key falls under two scopes', () => {
  const listed = Object.entries(storedKeys).flatMap(([scope, names]) =>
    names.map((name) => ({ scope, name })),
  );
  // A device key 'hide_dust_intro' would clash with the coin beginning 'hide_dust_'. Within one
  // scope, 'selected_node_' may overlap others.
  const clashes = listed.flatMap(({ scope, name }) =>
    listed
      .filter((other) => other.scope !== scope && name.endsWith('_') && other.name.startsWith(name))
      .map((other) => `"${other.name}" (${other.scope}) begins with "${name}" (${scope})`),
  );
  expect(clashes).toEqual([]);
});
