/*
 * Bundles the Node side of the program, apart from the page: each entry in `input` becomes a file
 * in `dist/host` named after its key. The page's build empties only `dist/page`, so either can be
 * rebuilt alone.
 */
import { defineConfig } from 'vite';
import { sourceAlias } from './scripts/source_alias.mjs';

/**
 * With `ssr: true` the entries come from `input`, and packages stay imports resolved at run time
 * unless `noExternal` lists them. Renaming a key renames its output file, so code that starts it
 * by path must change too.
 */
export default defineConfig({
  resolve: { alias: sourceAlias },
  publicDir: false,
  // Inside the bundle these load in half the time. Native and large packages stay outside.
  ssr: { noExternal: ['msgpackr', 'ws'] },
  build: {
    ssr: true,
    outDir: 'dist/host',
    emptyOutDir: true,
    target: 'node22',
    rolldownOptions: {
      input: {
        main: 'host/main.ts',
        cloud_folder_process: 'host/cloud/cloud_folder_process.ts',
        databases_worker: 'host/storage/databases/databases_worker.ts',
        engine_process: 'host/engines/engine_process.ts',
        monero_thread: 'host/engines/monero/monero_thread.ts',
        monero_practice_thread: 'host/engines/monero/testing/regtest_thread.ts',
        finder_thread: 'host/engines/monero/finder_thread.ts',
        keyring_process: 'host/storage/keyring_process.js',
        practice_command: 'practice/commands/practice_command.ts',
        web_pages_process: 'host/services/web_views/web_pages_process.ts',
      },
    },
  },
});
