import { execFileSync } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import { hasShippedBrowser, shippedBrowser } from './shipped_browser';

/** Runs once before the whole-app tests: they drive what a person would start. */
export default async function prepare(): Promise<void> {
  const build = fileURLToPath(new URL('../../scripts/build.mjs', import.meta.url));
  execFileSync(process.execPath, [build], { stdio: 'inherit', env: { ...process.env, NODE_ENV: undefined } });
  if (hasShippedBrowser) {
    await shippedBrowser();
  }
}
