import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vite';

export default defineConfig({
  resolve: { alias: { '#/': fileURLToPath(new URL('./src/', import.meta.url)) } },
  publicDir: false,
  build: {
    ssr: true,
    outDir: 'dist/host',
    emptyOutDir: true,
    target: 'node20',
    rolldownOptions: { input: { main: 'host/main.ts' } },
  },
});
