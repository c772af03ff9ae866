/*
 * Runs the Node version check in child processes that claim to be another version, and holds the
 * scripts' syntax, the README and the type package to the range that package.json states.
 */
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { transformWithOxc } from 'vite';
import { expect, test } from 'vitest';
import { devDependencies, engines } from '../package.json';

function checkNode(version: string) {
  // The version has to be replaced before the require, as the check does its work while it loads.
  const script = `Object.defineProperty(process.versions, 'node', { value: '${version}' });
    require('./scripts/check_node.cjs');`;
  const { status, stderr } = spawnSync(process.execPath, ['-e', script], { encoding: 'utf8' });
  return { status, stderr };
}

test('an older Node is refused in one sentence', () => {
  expect(checkNode('20.20.2')).toEqual({
    status: 1,
    stderr: expect.stringMatching(/^The app needs Node\.js .+ or later, and this is 20\.20\.2: .+\n$/),
  });
  expect(checkNode('22.9.0').status).toBe(1);
  // "100.0.0" passes only where versions are compared as numbers: as text, "100" comes before
  // "22".
  for (const version of [engines.node.slice('>='.length), '22.100.0', '100.0.0']) {
    expect(checkNode(version)).toEqual({ status: 0, stderr: '' });
  }
});

test.each(['start.cjs', 'check_node.cjs'])(
  'an old Node understands %s, up to that sentence',
  async (name) => {
    const file = `scripts/${name}`;
    const writtenFor = async (target: string) =>
      (await transformWithOxc(readFileSync(file, 'utf8'), file, { lang: 'js', target })).code;
    // Equal output means that nothing had to be rewritten for ES2018, so a parser of that age can
    // read the file.
    expect(await writtenFor('es2018')).toBe(await writtenFor('esnext'));
  },
);

test('people are told of the Node that the types and the tests are for', () => {
  const [, oldest] = /^>=(\d+\.\d+)\.0$/.exec(engines.node) ?? [];
  expect(readFileSync('README.md', 'utf8')).toContain(`[Node.js](https://nodejs.org) ${oldest} or later`);
  expect(devDependencies['@types/node']).toMatch(new RegExp(`^${oldest}\\.`));
});
