import { fileURLToPath } from 'node:url';
import type { Page } from 'playwright-core';
import { build, type Rolldown } from 'vite';
import { serviceProxies } from '#/platform/bridge_protocol';
import type { HostServices } from '#/platform/host_services';
import { WireCodec } from '#/platform/wire/wire_codec';
import { sourceAlias } from '../../scripts/source_alias.mjs';

const codec = new WireCodec();

/**
 * Puts a page in the app's place that holds the device and nothing else. It is served by the test's browser: the
 * app that people get has no such door.
 */
export async function openBridge(page: Page, address: string): Promise<HostServices> {
  const { origin } = new URL(address);
  const script = await bundle();
  await page.goto('about:blank');
  await page.route(`${origin}/`, (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: '<script type="module" src="/bridge_entry.js"></script>',
    }),
  );
  await page.route(`${origin}/bridge_entry.js`, (route) =>
    route.fulfill({ contentType: 'text/javascript', body: script }),
  );
  await page.goto(address);
  await page.waitForFunction(() => window.callHost);
  await page.unrouteAll();

  return serviceProxies(async (name, values) => {
    const call = codec.encode([...name.split('.'), values]);
    const answer = await page.evaluate((bytes) => window.callHost?.(bytes), new Uint8Array(call));
    const [succeeded, outcome] = codec.decode(answer ?? new Uint8Array()) as [boolean, unknown];
    if (!succeeded) {
      throw outcome;
    }
    return outcome;
  });
}

let bundled: Promise<string> | null = null;

function bundle(): Promise<string> {
  bundled ??= build({
    configFile: false,
    logLevel: 'warn',
    resolve: { alias: sourceAlias },
    build: {
      write: false,
      target: 'chrome120',
      lib: { entry: fileURLToPath(new URL('./bridge_entry.ts', import.meta.url)), formats: ['es'] },
      // What the device loads later has to be in the one file that is served.
      rolldownOptions: { output: { codeSplitting: false } },
    },
  }).then((result) => (result as Rolldown.RolldownOutput[])[0]?.output[0].code ?? '');
  return bundled;
}
