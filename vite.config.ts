import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

export default defineConfig({
  plugins: [react()],
  resolve: { alias: { '#/': fileURLToPath(new URL('./src/', import.meta.url)) } },
  publicDir: 'assets',
  build: {
    outDir: 'dist/page',
    emptyOutDir: true,
    target: 'chrome120',
    assetsInlineLimit: 0,
    // Class names are data: errors print theirs and logs name error types.
    rolldownOptions: { output: { keepNames: true } },
  },
});
