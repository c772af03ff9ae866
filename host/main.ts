import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { inspect } from 'node:util';
import { AccessKeys } from './access_keys';
import { type AppWindow, openAppWindow } from './app_window';
import { findBrowsers } from './browser';
import { openDevPage } from './dev_page';
import { openingPath } from './host_server';
import { openPageFiles } from './page_files';
import { createProcessControls } from './process_controls';
import { readSettings, type Settings, settingsHelp } from './settings';
import { StartError } from './start_error';
import { type Host, startHost } from './start_host';

const projectFolder = fileURLToPath(new URL('../..', import.meta.url));
const log = { info: console.info, warn: console.warn };

/** Ctrl-C can arrive twice, from the terminal and from npm; only a later one means "at once". */
const secondSignalAfterMs = 500;

let host: Host | null = null;
let window: AppWindow | null = null;
let endingSince: number | null = null;

/** Ends everything in order: the page with what it held, the services, the browser. */
async function end(exitCode = 0): Promise<void> {
  if (endingSince === null) {
    endingSince = performance.now();
    await host?.stop();
    await window?.close();
    process.exit(exitCode);
  }
}

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
  process.on(signal, () => {
    if (endingSince !== null && performance.now() - endingSince > secondSignalAfterMs) {
      process.exit(1);
    }
    void end();
  });
}
// The process that started this one has ended.
process.on('disconnect', () => void end());
process.on('unhandledRejection', (reason) => log.warn(`Host: nobody handled ${inspect(reason)}`));
process.on('uncaughtException', (error) => {
  log.warn(`Host: it ends because of ${inspect(error)}`);
  void end(1);
});
for (const output of [process.stdout, process.stderr]) {
  // A terminal that was closed takes no more text, and that must not keep the host from ending in order.
  output.on('error', () => {});
}

async function start(): Promise<void> {
  const settings = readSettings(process.env);
  const isDevelopment = process.argv.includes('--dev');
  host = await startHost({
    settings,
    page: await (isDevelopment
      ? openDevPage(projectFolder)
      : openPageFiles(join(projectFolder, 'dist', 'page'))),
    // A page of one's own browser outlives the restarts after changes of the host's code.
    keys: new AccessKeys(isDevelopment ? process.env.RIVEVIR_DEV_SECRET : undefined),
    controls: createProcessControls(),
    log,
  });
  console.info('The wallet runs. Its address, for nobody but you:');
  console.info(host.address);
  console.info('Close its window or press Ctrl-C to end it.');
  process.send?.({ event: 'ready', address: host.address });
  if (settings.browser !== 'none') {
    await showWindow(host, settings);
  }
}

async function showWindow(running: Host, { browser, dataFolder }: Settings): Promise<void> {
  const { DISPLAY, WAYLAND_DISPLAY } = process.env;
  const hasScreen = process.platform !== 'linux' || DISPLAY || WAYLAND_DISPLAY;
  const found = hasScreen ? findBrowsers() : [];
  window = await openAppWindow({
    programs: browser ? [browser] : found,
    profileFolder: join(dataFolder, 'browser'),
    openingAddress: running.origin + openingPath,
    createAddress: running.createTicketAddress,
    log,
  });
  if (!window) {
    console.info('No browser of the Chromium family opened here: open the address in one yourself.');
    return;
  }
  await window.closed;
  // The page's connection ends with the window, but the news of it may come a moment later.
  await wait(200);
  if (running.hasPage) {
    console.info('The window is closed. The wallet goes on where it is open; Ctrl-C ends it.');
  } else {
    await end();
  }
}

if (process.argv.includes('--help')) {
  console.info(settingsHelp());
  process.exit();
}
try {
  await start();
} catch (error) {
  console.error(error instanceof StartError ? error.message : error);
  process.exit(1);
}
