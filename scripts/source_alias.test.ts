import { createServer } from 'vite';
import { expect, onTestFinished, test, vi } from 'vitest';

vi.mock('node:url', async (load) => {
  const url = await load<typeof import('node:url')>();
  const fileURLToPath = (from: string) => `C:${url.fileURLToPath(from).replaceAll('/', '\\')}`;
  return { ...url, fileURLToPath };
});

test.skipIf(process.platform === 'win32')(
  'imports lead to the sources where paths are written as on Windows',
  async () => {
    const { sourceAlias } = await import('./source_alias.mjs');
    const server = await createServer({
      configFile: false,
      logLevel: 'silent',
      resolve: { alias: sourceAlias },
      server: { middlewareMode: true, ws: false },
    });
    onTestFinished(() => server.close());
    const found = await server.pluginContainer.resolveId('#/page');
    expect(found?.id).toMatch(/^C:\\.+\\src\/page$/);
  },
);
