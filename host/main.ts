import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { type AppWindow, openAppWindow } from './browser/app_window';
import { problemPage } from './browser/problem_page';
import { windowPrograms } from './browser/window_programs';
import { practiceNotices } from './engines/chosen_engine';
import { openDevPage } from './page/dev_page';
import { windowCookie, windowPath } from './page/host_server';
import { openPageFiles } from './page/page_files';
import { createProcessControls } from './process_controls';
import { readSettings, type Settings, settingsHelp } from './settings';
import { StartError } from './start_error';
import { type Host, startHost } from './start_host';

const projectFolder = fileURLToPath(new URL('../..', import.meta.url));
const isDevelopment = process.argv.includes('--dev');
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
    if (window && !host) {
      return; // It showed a problem, and whoever opened it clears up and ends.
    }
    await host?.stop();
  } catch (error) {
    log.warn(`Host: it could not end in order: ${trace(error)}`);
  }
  // Without its listener the signal ends the process at once. `process.exit` waits until every host name that is
  // being looked up is found, which takes half a minute without a network.
  process.removeAllListeners(signal);
  // Windows tells of a closed terminal with a signal that nobody can send there.
  process.kill(process.pid, process.platform === 'win32' ? 'SIGKILL' : signal);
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

async function start(settings: Settings): Promise<void> {
  host = await startHost({
    projectFolder,
    settings,
    cloud: settings.cloud,
    page: await (isDevelopment
      ? openDevPage(projectFolder)
      : openPageFiles(join(projectFolder, 'dist', 'page'))),
    controls: createProcessControls(),
    log,
  });
  for (const notice of practiceNotices()) {
    console.info(notice);
  }
  if (settings.cloudProblem) {
    console.info(settings.cloudProblem);
  }
  console.info('The wallet runs. Ctrl-C ends it.');
  process.send?.({ event: 'ready', address: host.address });
  void host.takenOver.then(leaveToOther);
  await showWindow(host, settings);
}

/** The window stays and says why, until the person closes it. */
async function leaveToOther(): Promise<void> {
  log.warn('The wallet was started somewhere else over the same data. It goes on there, and ends here.');
  if (!window) {
    await end();
  }
}

async function showWindow(running: Host, settings: Settings): Promise<void> {
  window = await openAppWindow({
    programs: windowPrograms(settings.browser),
    profileFolder: join(settings.dataFolder, 'browser'),
    address: running.origin + windowPath,
    key: { name: windowCookie, value: running.secret },
    hasDevTools: isDevelopment,
    log,
  });
  if (!window) {
    // Only here: whoever finds it in a terminal gets past the PIN.
    console.info(`Its address, for nobody but you:\n${running.address}`);
    if (settings.browser !== 'none') {
      console.info('No browser of the Chromium family opened here: open the address in one yourself.');
    }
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

/** Whoever started the app by a click sees no terminal. */
async function showProblem(settings: Settings, message: string): Promise<void> {
  const profileFolder = await mkdtemp(join(tmpdir(), 'rivevir-ovuvor-'));
  const address = problemPage('The wallet could not start', message);
  const programs = windowPrograms(settings.browser);
  window = await openAppWindow({ programs, profileFolder, address, key: null, log });
  await window?.closed;
  await rm(profileFolder, { recursive: true, force: true, maxRetries: 5 });
}

if (process.argv.includes('--help')) {
  console.info(settingsHelp());
  process.exit();
}
try {
  const settings = readSettings(process.env);
  // No program that the host starts needs it.
  delete process.env.RIVEVIR_CLOUD_PASSWORD;
  try {
    await start(settings);
  } catch (error) {
    if (!(error instanceof StartError)) {
      throw error;
    }
    console.error(error.message);
    await showProblem(settings, error.message);
    process.exit(1);
  }
} catch (error) {
  console.error(error instanceof StartError ? error.message : error);
  process.exit(1);
}
