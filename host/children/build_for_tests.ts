import { readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import type { ChildModule } from './child_module';

const root = fileURLToPath(new URL('../../', import.meta.url));
/** Below the packages, so that what the build imports from them is found. One folder a process. */
const builds = join(root, 'node_modules/.cache/host_for_tests');

const input: Readonly<Record<ChildModule, string>> = {
  databases_worker: 'host/databases/databases_worker.ts',
  engine_process: 'host/engines/engine_process.ts',
  monero_thread: 'host/engines/monero/monero_thread.ts',
};

let built: Promise<string> | null = null;

/** Builds the modules as they are now, once in this process. */
export function buildForTests(): Promise<string> {
  built ??= buildModules();
  return built;
}

async function buildModules(): Promise<string> {
  await removeOldBuilds();
  const outDir = join(builds, `${process.pid}`);
  await build({
    root,
    configFile: false,
    mode: 'test',
    logLevel: 'error',
    resolve: { alias: { '#/': join(root, 'src/') } },
    build: { ssr: true, outDir, target: 'node20', rolldownOptions: { input } },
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
