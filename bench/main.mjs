import { fileURLToPath } from 'node:url';
import { runnerImport } from 'vite';
import { sourceAlias } from '../scripts/source_alias.mjs';

// Else the pages that a bench builds would be those of a developer, which are slower.
process.env.NODE_ENV = 'production';
await runnerImport('./bench/print_benches.ts', {
  root: fileURLToPath(new URL('..', import.meta.url)),
  resolve: { alias: sourceAlias },
});
