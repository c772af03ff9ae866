import { build } from 'vite';

await Promise.all([
  build({ configFile: 'vite.config.ts', logLevel: 'warn' }),
  build({ configFile: 'vite.host.config.ts', logLevel: 'warn' }),
]);
