import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { type AppWindow, openAppWindow } from './browser/app_window';
import { findBrowsers } from './browser/browser';
import { openDevPage } from './page/dev_page';
import { openingPath } from './page/host_server';
import { openPageFiles } from './page/page_files';
import { createProcessControls } from './process_controls';
import { readSettings, type Settings, settingsHelp } from './settings';
import { StartError } from './start_error';
import { type Host, startHost } from './start_host';

const projectFolder = fileURLToPath(new URL('../..', import.meta.url));
const log = { info: console.info, warn: console.warn };

let host: Host | null = null;
let window: AppWindow | null = null;
let isEnding = false;

/** Ends everything in order: the window while its page can still write, what it held, the services. */
async function end(signal: NodeJS.Signals = 'SIGINT'): Promise<void> {
  if (isEnding) {
    return;
  }
  isEnding = true;
  try {
    await window?.close();
    await host?.stop();
  } catch (error) {
    log.warn(`Host: it could not end in order: ${trace(error)}`);
  }
  // Without its listener the signal ends the process at once. `process.exit` waits until every host name that is
  // being looked up is found, which takes half a minute without a network.
  process.removeAllListeners(signal);
  process.kill(process.pid, signal);
}

// Nobody else on this machine may read what the app writes.
process.umask(0o077);
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
  process.on(signal, () => void end(signal));
}
// The process that started this one has ended.
process.on('disconnect', () => void end());
process.on('unhandledRejection', (reason) => log.warn(`Host: nobody handled ${trace(reason)}`));
process.on('uncaughtException', (error) => {
  log.warn(`Host: it ends because of ${trace(error)}`);
  void end();
});
for (const output of [process.stdout, process.stderr]) {
  // A terminal that was closed takes no more text, and that must not keep the host from ending in order.
  output.on('error', () => {});
}

/** Without the error's fields, which may hold what a server answered. */
function trace(error: unknown): string {
  return (error instanceof Error && error.stack) || String(error);
}

async function start(): Promise<void> {
  const settings = readSettings(process.env);
  host = await startHost({
    projectFolder,
    settings,
    page: await (process.argv.includes('--dev')
      ? openDevPage(projectFolder)
      : openPageFiles(join(projectFolder, 'dist', 'page'))),
    controls: createProcessControls(),
    log,
  });
  console.info('The wallet runs. Its address, for nobody but you:');
  console.info(host.address);
  console.info('Ctrl-C ends it.');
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
    address: running.address,
    log,
  });
  if (!window) {
    console.info('No browser of the Chromium family opened here: open the address in one yourself.');
    return;
  }
  await window.closed;
  // The page's connection ends with the window, but the news of it may come a moment later.
  await wait(200);
  if (!running.hasPage) {
    await end();
  } else if (!isEnding) {
    console.info('The window is closed. The wallet goes on where it is open; Ctrl-C ends it.');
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
