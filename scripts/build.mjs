import { existsSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { patientlySync } from '../host/storage/patiently.js';
import { isBuilt, parts, sourceState } from './built_parts.mjs';

// A shell's own setting must not give a person the slow development build.
process.env.NODE_ENV = 'production';

// Builds the parts that are named, or all, as far as their sources changed since the last time.
process.chdir(fileURLToPath(new URL('..', import.meta.url)));
const names = process.argv.slice(2);
await Promise.all(
  Object.entries(parts)
    .filter(([name]) => names.length === 0 || names.includes(name))
    .map(([name, { configFile }]) => buildWhenStale(name, configFile)),
);

/**
 * @param {string} name
 * @param {string} configFile
 */
async function buildWhenStale(name, configFile) {
  const folder = `dist/${name}`;
  const state = sourceState(name);
  if (isBuilt(name, state)) {
    return;
  }
  // Aside, because another run may build the same or use what is there.
  const outDir = `${folder}.${process.pid}`;
  const replaced = `${outDir}.old`;
  try {
    const { build } = await import('vite');
    // On a busy computer it would advise whoever starts the app to look for slow plugins.
    const rolldownOptions = { checks: { bundlerTimings: false } };
    await build({ configFile, logLevel: 'warn', build: { outDir, rolldownOptions } });
    if (!isBuilt(name, state)) {
      const builtFrom = `${folder}.sources`;
      patientlySync(() => rmSync(builtFrom, { force: true }));
      if (existsSync(folder)) {
        patientlySync(() => renameSync(folder, replaced));
      }
      patientlySync(() => renameSync(outDir, folder));
      writeFileSync(builtFrom, state);
    }
  } finally {
    for (const left of [outDir, replaced]) {
      rmSync(left, { recursive: true, force: true, maxRetries: 10 });
    }
  }
}
