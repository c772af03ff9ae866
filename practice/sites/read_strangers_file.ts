import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { dirname, extname } from 'node:path';
import styles from './pages/styles.html?raw';

/** In place of its own, which lie elsewhere. */
const looks = `<meta name="viewport" content="width=device-width, initial-scale=1">${styles}`;

const types: Readonly<Record<string, string>> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
};

/** It is kept from other servers: some parts of it would ask them for their looks, and for another way to wallets. */
const policy =
  "default-src 'self' 'unsafe-inline' 'unsafe-eval' data: blob: http://127.0.0.1:* http://localhost:*";

/** A file of the published web app below "/stranger/", with its headers, or null when it has none there. */
export async function readStrangersFile(pathname: string) {
  const [, name] = /^\/stranger\/([\w-]*(?:\.\w+)*)$/.exec(pathname) ?? [];
  const type = types[extname(name || 'index.html')];
  if (name === undefined || !type) {
    return null;
  }
  const folder = dirname(createRequire(import.meta.url).resolve('@metamask/test-dapp/dist/index.html'));
  const content = await readFile(`${folder}/${name || 'index.html'}`).catch(() => null);
  const headers = { 'content-type': type, 'content-security-policy': policy };
  return content && { headers, content: name === '' ? `${content}${looks}` : content };
}
