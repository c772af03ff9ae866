import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { renamePatientlySync } from '../host/storage/patient_rename.js';

const shared = ['src', 'scripts/source_alias.mjs', 'package-lock.json', 'tsconfig.json'];

/** By the name of its folder in "dist": how each part is built and from what. */
const parts = {
  page: { configFile: 'vite.config.ts', sources: [...shared, 'assets', 'index.html', 'vite.config.ts'] },
  host: {
    configFile: 'vite.host.config.ts',
    sources: [...shared, 'host', 'practice', 'vite.host.config.ts'],
  },
};

// A shell's own setting must not give a person the slow development build.
process.env.NODE_ENV = 'production';

// Builds the parts that are named, or all, as far as their sources changed since the last time.
process.chdir(fileURLToPath(new URL('..', import.meta.url)));
const names = process.argv.slice(2);
await Promise.all(
  Object.entries(parts)
    .filter(([name]) => names.length === 0 || names.includes(name))
    .map(([name, part]) => buildWhenStale(`dist/${name}`, part)),
);

/**
 * @param {string} folder
 * @param {{ configFile: string, sources: string[] }} part
 */
async function buildWhenStale(folder, { configFile, sources }) {
  const state = sourceState(sources);
  const builtFrom = `${folder}.sources`;
  const isFresh = () =>
    existsSync(folder) && existsSync(builtFrom) && readFileSync(builtFrom, 'utf8') === state;
  if (isFresh()) {
    return;
  }
  // Aside, because another run may build the same or use what is there.
  const outDir = `${folder}.${process.pid}`;
  const replaced = `${outDir}.old`;
  try {
    const { build } = await import('vite');
    await build({ configFile, logLevel: 'warn', build: { outDir } });
    if (!isFresh()) {
      rmSync(builtFrom, { force: true });
      if (existsSync(folder)) {
        renamePatientlySync(folder, replaced);
      }
      renamePatientlySync(outDir, folder);
      writeFileSync(builtFrom, state);
    }
  } finally {
    rmSync(outDir, { recursive: true, force: true });
    rmSync(replaced, { recursive: true, force: true });
  }
}

/**
 * Changes with every file that is written, added or removed.
 * @param {string[]} sources
 */
function sourceState(sources) {
  const hash = createHash('sha256');
  for (const source of sources) {
    const files = statSync(source).isDirectory()
      ? readdirSync(source, { recursive: true, withFileTypes: true })
          .filter((entry) => entry.isFile())
          .map((entry) => `${entry.parentPath}/${entry.name}`)
          .sort()
      : [source];
    for (const file of files) {
      const { mtimeMs, size } = statSync(file);
      hash.update(`${file} ${mtimeMs} ${size}\n`);
    }
  }
  return hash.digest('hex');
}
