import { readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'vite';

const root = fileURLToPath(new URL('../../', import.meta.url));
/** Below the packages, so that what the build imports from them is found. One folder a process. */
const builds = join(root, 'node_modules/.cache/host_for_tests');

let built: Promise<string> | null = null;

/** Builds the host as it is now, once in this process. */
export function buildForTests(): Promise<string> {
  built ??= buildHost();
  return built;
}

async function buildHost(): Promise<string> {
  await removeOldBuilds();
  const outDir = join(builds, `${process.pid}`);
  await build({
    root,
    configFile: join(root, 'vite.host.config.ts'),
    mode: 'test',
    logLevel: 'error',
    build: { outDir },
  });
  return outDir;
}

/** A test process is killed when it is done, so the next one clears up after it. */
async function removeOldBuilds(): Promise<void> {
  const processes = await readdir(builds).catch(() => []);
  await Promise.all(
    processes
      .filter((id) => !isRunning(Number(id)))
      .map((id) => rm(join(builds, id), { recursive: true, force: true })),
  );
}

function isRunning(id: number): boolean {
  try {
    return process.kill(id, 0);
  } catch {
    return false;
  }
}
