import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import type { PageSource } from '../../host/page/host_server';
import { type HostServer, startHostServer } from '../../host/page/host_server';
import { openPageFiles } from '../../host/page/page_files';
import type { HostServiceTable } from '../../host/services/host_service';

const project = fileURLToPath(new URL('../../', import.meta.url));

/**
 * The page of a folder, built as the app's is and with the app's assets.
 *
 * Given a `module` of the folder, there is that in place of a page: open `openingPath` and import "/module.js".
 */
export async function buildPage(folder: string, module?: string): Promise<PageSource> {
  const outDir = await mkdtemp(join(tmpdir(), 'wallet-page-'));
  try {
    await build({
      root: join(project, folder),
      configFile: join(project, 'vite.config.ts'),
      publicDir: join(project, 'assets'),
      logLevel: 'error',
      build: {
        outDir,
        chunkSizeWarningLimit: 5000,
        rolldownOptions: module
          ? {
              input: { module },
              preserveEntrySignatures: 'strict',
              output: { entryFileNames: '[name].js' },
            }
          : {},
      },
    });
    return await openPageFiles(outDir);
  } finally {
    await rm(outDir, { recursive: true });
  }
}

/** Serves what `buildPage` gives under the host's own content policy, but without any service. */
export async function servePage(folder: string, module?: string): Promise<HostServer> {
  return startHostServer({
    port: 0,
    secret: '',
    page: await buildPage(folder, module),
    services: {} as HostServiceTable,
    log: console,
  });
}
