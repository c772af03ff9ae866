import { fileURLToPath } from 'node:url';
import { runnerImport } from 'vite';

await runnerImport('./bench/print_benches.ts', {
  root: fileURLToPath(new URL('..', import.meta.url)),
  resolve: { alias: { '#/': fileURLToPath(new URL('../src/', import.meta.url)) } },
});
