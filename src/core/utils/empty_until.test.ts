/*
 * Searches the sources as text and fails once a class that an empty step waits for is declared.
 */
import { expect, test } from 'vitest';

const sources = import.meta.glob<string>(['/src/**/*.{ts,tsx}', '!/src/core/utils/empty_until*'], {
  query: '?raw',
  import: 'default',
  eager: true,
});

test('no step stays empty when there is something for it to do', () => {
  const code = Object.values(sources).join('\n');
  const awaited = [...code.matchAll(/emptyUntil\(([^)]+)\)/g)].flatMap(
    ([, names = '']) => names.match(/\w+/g) ?? [],
  );
  // Without any match the check below would pass without having checked anything.
  expect(awaited).not.toEqual([]);
  expect(awaited.filter((name) => new RegExp(`class ${name}\\b`).test(code))).toEqual([]);
});
