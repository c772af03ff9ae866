import { setTimeout as wait } from 'node:timers/promises';
import type { HostLog } from '../services/host_service';
import { type Browser, startBrowser } from './browser';
import type { DevToolsValues } from './devtools_pipe';

const openLimitMs = 20_000;

export interface AppWindow {
  /** Resolves when the person has closed the window. */
  readonly closed: Promise<unknown>;
  close(): Promise<void>;
}

export interface AppWindowOptions {
  /** They are tried in this order. */
  readonly programs: readonly string[];
  readonly profileFolder: string;
  /** An empty page with the app's origin. */
  readonly openingAddress: string;
  /** The app's address with the secret in it. */
  readonly address: string;
  readonly log: HostLog;
}

/** Shows the app in a window of phone size; null when no browser does. */
export async function openAppWindow(options: AppWindowOptions): Promise<AppWindow | null> {
  for (const program of options.programs) {
    const browser = startBrowser(program, options.profileFolder, [
      `--app=${options.openingAddress}`,
      // A phone of 400 by 844, with the window's title bar. Over a narrower one browsers open no dialog to save a file.
      '--window-size=400,880',
      '--disable-features=Translate',
    ]);
    const problem = await Promise.race([
      showApp(browser, options.address).then(
        () => null,
        (error: Error) => error.message,
      ),
      browser.ended.then(() => 'It ended at once.'),
      wait(openLimitMs, 'It does not answer.', { ref: false }),
    ]);
    if (problem === null) {
      return { closed: browser.ended, close: browser.close };
    }
    await browser.close();
    options.log.warn(`${program} can not show the wallet. ${problem} ${await browser.ended}`);
  }
  return null;
}

/** The address goes through the pipe, because every user of the machine can read a process's command line. */
async function showApp({ devTools, close }: Browser, address: string): Promise<void> {
  const opened = new Promise<string>((resolve) => {
    devTools.on('Target.targetCreated', ({ targetInfo }: DevToolsValues) => {
      const { type, targetId } = targetInfo as { type: string; targetId: string };
      if (type === 'page') {
        resolve(targetId);
      }
    });
  });
  await devTools.call('Target.setDiscoverTargets', { discover: true });
  const targetId = await opened;
  // On macOS a browser stays when its last window is closed.
  devTools.on('Target.targetDestroyed', (destroyed: DevToolsValues) => {
    if (destroyed.targetId === targetId) {
      void close();
    }
  });
  // A phrase that was copied leaves the clipboard after a while, if the page may look whether it still lies there.
  const { origin } = new URL(address);
  if (origin !== 'null') {
    await devTools.call('Browser.setPermission', {
      origin,
      permission: { name: 'clipboard-read' },
      setting: 'granted',
    });
  }
  const { sessionId } = await devTools.call('Target.attachToTarget', { targetId, flatten: true });
  await devTools.call('Page.navigate', { url: address }, sessionId as string);
  await devTools.call('Target.detachFromTarget', { sessionId });
}
