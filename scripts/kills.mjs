import { fileURLToPath } from 'node:url';
import { runnerImport } from 'vite';
import { sourceAlias } from './source_alias.mjs';

// Kills the host as often as it is told, at random moments, and says what was lost by it.
const times = Number(process.argv[2] ?? 100);
/** @type {{ module: typeof import('../e2e/kills/repeat_kills') }} */
const { module } = await runnerImport('./e2e/kills/repeat_kills.ts', {
  root: fileURLToPath(new URL('..', import.meta.url)),
  resolve: { alias: sourceAlias },
});
const faults = await module.repeatKills(times, (kills) => {
  if (kills % 10 === 0) {
    console.info(`${kills} kills`);
  }
});
console.info(faults.length > 0 ? faults.join('\n') : 'Nothing was lost.');
process.exitCode = faults.length > 0 ? 1 : 0;
