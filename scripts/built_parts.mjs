import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const project = fileURLToPath(new URL('..', import.meta.url));
const shared = ['src', 'scripts/source_alias.mjs', 'package-lock.json', 'tsconfig.json'];

/**
 * By the name of its folder in "dist": how each part is built and from what.
 * @type {Readonly<Record<string, { configFile: string, sources: string[] }>>}
 */
export const parts = {
  page: { configFile: 'vite.config.ts', sources: [...shared, 'assets', 'index.html', 'vite.config.ts'] },
  host: {
    configFile: 'vite.host.config.ts',
    sources: [...shared, 'host', 'practice', 'vite.host.config.ts'],
  },
};

/**
 * Whether a part was built from its sources as they are, or as they were in the state that is given.
 * @param {string} name
 */
export function isBuilt(name, state = sourceState(name)) {
  const folder = join(project, 'dist', name);
  const builtFrom = `${folder}.sources`;
  return existsSync(folder) && existsSync(builtFrom) && readFileSync(builtFrom, 'utf8') === state;
}

/**
 * Changes with every file that is written, added or removed.
 * @param {string} name
 */
export function sourceState(name) {
  const hash = createHash('sha256');
  for (const source of parts[name]?.sources ?? []) {
    const path = join(project, source);
    const files = statSync(path).isDirectory()
      ? readdirSync(path, { recursive: true, withFileTypes: true })
          .filter((entry) => entry.isFile())
          .map((entry) => join(entry.parentPath, entry.name))
          .sort()
      : [path];
    for (const file of files) {
      const { mtimeMs, size } = statSync(file);
      hash.update(`${file.slice(project.length)} ${mtimeMs} ${size}\n`);
    }
  }
  return hash.digest('hex');
}
