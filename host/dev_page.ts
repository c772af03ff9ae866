import { createServer } from 'node:http';
import type { PageSource } from './host_server';

/** What the development server adds to a page: scripts and styles inside the HTML. */
const contentPolicy = "default-src 'self' 'unsafe-inline' 'wasm-unsafe-eval' blob: data:; frame-ancestors 'none'";

/** The page straight from its sources, with hot reload, behind the host's own address and checks. */
export async function openDevPage(projectFolder: string): Promise<PageSource> {
  const vite = await import('vite');
  // It never listens: it only takes to Vite the WebSockets that come in at the host's own server.
  const hotReload = createServer();
  const server = await vite.createServer({
    root: projectFolder,
    server: {
      middlewareMode: true,
      hmr: { server: hotReload },
      watch: { ignored: ['**/dist/**', '**/host/**'] },
    },
  });
  return {
    serve(request, response) {
      response.setHeader('content-security-policy', contentPolicy);
      server.middlewares(request, response);
    },
    upgrade: (request, socket, head) => hotReload.emit('upgrade', request, socket, head),
  };
}
