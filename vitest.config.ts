import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vitest/config';

const alias = { '#/': fileURLToPath(new URL('./src/', import.meta.url)) };

export default defineConfig({
  test: {
    projects: [
      {
        plugins: [react()],
        resolve: { alias },
        test: { name: 'unit', include: ['{src,host,scripts}/**/*.test.{ts,tsx}'] },
      },
      {
        resolve: { alias },
        test: { name: 'app', include: ['e2e/**/*.test.ts'], testTimeout: 60_000, hookTimeout: 60_000 },
      },
    ],
  },
});
