import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { gzipSync } from 'node:zlib';
import { expect, test } from 'vitest';

const page = fileURLToPath(new URL('../dist/page', import.meta.url));

/** What the page names in its HTML, and all that these scripts import before they run. */
function scriptsOfFirstScreen(): ReadonlySet<string> {
  const html = readFileSync(`${page}/index.html`, 'utf8');
  const scripts = new Set([...html.matchAll(/(?:src|href)="([^"]+\.js)"/g)].map(([, url = '']) => url));
  for (const script of scripts) {
    for (const [, name = ''] of readFileSync(page + script, 'utf8').matchAll(
      /\b(?:from|import)\s*"\.\/([^"]+)"/g,
    )) {
      scripts.add(`/assets/${name}`);
    }
  }
  return scripts;
}

test('the first screen loads less than 200 KB of compressed scripts', () => {
  const sizes = [...scriptsOfFirstScreen()].map(
    (script) => gzipSync(readFileSync(page + script), { level: 9 }).length,
  );
  const total = sizes.reduce((sum, size) => sum + size, 0) / 1000;
  expect(sizes.length).toBeGreaterThan(0);
  // A page that is registered with `page` costs nothing here; see also `npm run bench`.
  expect(total).toBeLessThan(200);
});
