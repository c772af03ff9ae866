import { readdir, readFile } from 'node:fs/promises';
import { extname, join, relative, sep } from 'node:path';
import type { PageSource } from './host_server';

const contentTypes: Readonly<Record<string, string>> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.m4a': 'audio/mp4',
  '.mp3': 'audio/mpeg',
  '.ogg': 'audio/ogg',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.wav': 'audio/wav',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

/** The bundler puts a hash of the content into the names of these. */
const hashedFolder = '/assets/';

/**
 * Serves the files that lie in the folder now, from memory. Nothing else can be asked for, and a later build
 * changes nothing for a page that is open. They go out as they are: over the loopback address, unpacking
 * would take longer than it saves.
 */
export async function openPageFiles(folder: string): Promise<PageSource> {
  const files = new Map<string, Buffer>();
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  await Promise.all(
    entries
      .filter((entry) => entry.isFile())
      .map(async (entry) => {
        const file = join(entry.parentPath, entry.name);
        files.set(`/${relative(folder, file).replaceAll(sep, '/')}`, await readFile(file));
      }),
  );
  return {
    serve(request, response) {
      const path = pagePath(request.url ?? '');
      const bytes = files.get(path);
      if (!bytes) {
        response.writeHead(404).end();
      } else if (request.method !== 'GET' && request.method !== 'HEAD') {
        response.writeHead(405, { allow: 'GET, HEAD' }).end();
      } else {
        response.writeHead(200, {
          'content-type': contentTypes[extname(path)] ?? 'application/octet-stream',
          'content-length': bytes.length,
          'cache-control': path.startsWith(hashedFolder) ? 'max-age=31536000, immutable' : 'no-cache',
        });
        response.end(request.method === 'HEAD' ? undefined : bytes);
      }
    },
  };
}

function pagePath(url: string): string {
  const [path = ''] = url.split('?', 1);
  if (path === '/') {
    return '/index.html';
  }
  try {
    return decodeURIComponent(path);
  } catch {
    return path;
  }
}
