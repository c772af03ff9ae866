import { gzipSync } from 'node:zlib';
import type { App } from './app';

/** In compressed kilobytes. */
interface ScriptWeights {
  /** All that must be there before anything is drawn. */
  readonly firstScreen: number;
  /** What the app fetches by itself from then on, until it has nothing left to do. */
  readonly whileIdle: number;
}

/** The most that each may be. A page that is registered with `page`, or a step with `late`, adds a line to the first. */
export const scriptLimits: ScriptWeights = { firstScreen: 170, whileIdle: 60 };

/** Weighs the JavaScript of a start. The app is installed and was not started yet, so that nothing comes from a cache. */
export async function weighScripts(app: App): Promise<ScriptWeights> {
  const loading = new Map<string, Promise<Buffer>>();
  app.page.on('response', (response) => {
    if (response.request().resourceType() === 'script') {
      loading.set(nameOf(response.url()), response.body());
    }
  });
  await app.start();
  await app.page.waitForLoadState('networkidle');

  const scripts = new Map<string, Buffer>();
  for (const [name, body] of loading) {
    scripts.set(name, await body);
  }
  const named = await app.page.evaluate(() => [...document.scripts].map(({ src }) => src).filter(Boolean));
  const first = withImports(named.map(nameOf), scripts);
  return {
    firstScreen: weigh([...scripts].filter(([name]) => first.has(name))),
    whileIdle: weigh([...scripts].filter(([name]) => !first.has(name))),
  };
}

const nameOf = (url: string) => url.slice(url.lastIndexOf('/') + 1);

/** With all that these scripts import before they run. */
function withImports(names: readonly string[], scripts: ReadonlyMap<string, Buffer>): ReadonlySet<string> {
  const found = new Set(names);
  for (const name of found) {
    const code = scripts.get(name)?.toString() ?? '';
    for (const [, imported = ''] of code.matchAll(/\b(?:from|import)\s*"\.\/([^"]+)"/g)) {
      found.add(imported);
    }
  }
  return found;
}

function weigh(scripts: ReadonlyArray<[name: string, code: Buffer]>): number {
  return scripts.reduce((sum, [, code]) => sum + gzipSync(code, { level: 9 }).length, 0) / 1000;
}
