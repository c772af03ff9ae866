import { fileURLToPath } from 'node:url';

/** Where imports that begin with "#/" lead. With a slash at their ends, no such import would match on Windows. */
export const sourceAlias = { '#': fileURLToPath(new URL('../src', import.meta.url)) };
