import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { sourceAlias } from './scripts/source_alias.mjs';

// Class names are data: errors print theirs and logs name error types. Those of functions only cost time to load.
const rolldownOptions = {
  output: { keepNames: true, minify: { mangle: { keepNames: { class: true, function: false } } } },
};

export default defineConfig({
  plugins: [react()],
  resolve: { alias: sourceAlias },
  publicDir: 'assets',
  // Workers load a job's code when they are asked for it; the other format can't.
  worker: { format: 'es', rolldownOptions },
  build: {
    outDir: 'dist/page',
    emptyOutDir: true,
    target: 'chrome120',
    assetsInlineLimit: 0,
    // The list of files for it is 4 KB of the first screen, and opens each page 25 ms sooner. Our browsers need no help.
    modulePreload: { polyfill: false },
    // How much the first screen loads is one of the figures that are measured.
    chunkSizeWarningLimit: 1000,
    rolldownOptions: {
      output: {
        ...rolldownOptions.output,
        // The first screen is one file: what it shares with other pages would be 40 small ones.
        codeSplitting: {
          groups: [
            { name: 'index', tags: ['$initial'], priority: 1 },
            // Comes with whatever page is opened first.
            { name: 'page_services', test: /\/src\/page_services\.ts$/ },
          ],
        },
      },
    },
  },
});
