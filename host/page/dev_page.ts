import { createServer } from 'node:http';
import type { PageSource } from './host_server';

/** The page straight from its sources, with hot reload, behind the host's own address and checks. */
export async function openDevPage(projectFolder: string): Promise<PageSource> {
  const vite = await import('vite');
  // It never listens: it only takes to Vite the WebSockets that come in at the host's own server.
  const hotReload = createServer();
  const server = await vite.createServer({
    root: projectFolder,
    // The address of the wallet stands there.
    clearScreen: false,
    server: {
      middlewareMode: true,
      hmr: { server: hotReload },
      watch: { ignored: ['**/dist/**', '**/host/**'] },
    },
  });
  return {
    serve(request, response) {
      // Hot reload puts scripts and styles inside the HTML.
      const policy = String(response.getHeader('content-security-policy'));
      response.setHeader(
        'content-security-policy',
        policy.replace(/(script|style)-src/g, "$& 'unsafe-inline'"),
      );
      server.middlewares(request, response);
    },
    upgrade: (request, socket, head) => hotReload.emit('upgrade', request, socket, head),
  };
}
