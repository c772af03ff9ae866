import { spawnSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { isBuilt } from './built_parts.mjs';

// The development server builds the page itself.
const parts = process.argv.includes('--dev') ? ['host'] : ['host', 'page'];

if (!parts.every((part) => isBuilt(part))) {
  console.info('The app is being built, which takes a while. The next start is quick.');
  // In a process of its own, because the bundler would stay in the host's memory.
  const build = fileURLToPath(new URL('build.mjs', import.meta.url));
  const { status } = spawnSync(process.execPath, [build, ...parts], { stdio: 'inherit' });
  if (status !== 0) {
    console.error('The app could not be built. "npm ci" brings the packages it needs, also after an update.');
    process.exit(status ?? 1);
  }
}
await import(new URL('../dist/host/main.js', import.meta.url).href);
