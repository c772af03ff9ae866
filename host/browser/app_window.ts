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
  /** Where the window begins. Every user of the machine can read it. */
  readonly address: string;
  /** What leads it from there to the app, and lets it in. Null: it stays there. */
  readonly key: WindowKey | null;
  /** For whoever works on the app. In all others' windows they would lead to the phrases, also while the app is locked. */
  readonly hasDevTools?: boolean;
  readonly log: HostLog;
}

/** A cookie that no script can read. */
interface WindowKey {
  readonly name: string;
  readonly value: string;
}

/** Shows the app in a window of phone size; null when no browser does. */
export async function openAppWindow(options: AppWindowOptions): Promise<AppWindow | null> {
  for (const program of options.programs) {
    const flags = [
      `--app=${options.address}`,
      // A phone of 400 by 844, with the window's title bar. Over a narrower one browsers open no dialog to save a file.
      '--window-size=400,880',
      '--disable-features=Translate',
    ];
    const browser = startBrowser(program, options.profileFolder, flags, {
      allowsDevTools: options.hasDevTools ?? false,
    });
    const problem = await Promise.race([
      showApp(browser, options).then(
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

/** Without its tools for developers the browser lets nobody into a page, but it takes cookies and permissions for one. */
async function showApp(
  { devTools, close }: Browser,
  { address, hasDevTools, key }: AppWindowOptions,
): Promise<void> {
  const { origin, href } = new URL(address);
  let targetId: string | null = null;
  const others = new Set<string>();
  const shown = new Promise<void>((resolve) => {
    const look = ({ targetInfo }: DevToolsValues) => {
      const { type, targetId: id = '', url = '' } = targetInfo as Readonly<Record<string, string>>;
      if (type !== 'page') {
        return;
      }
      // Some browsers greet whoever has a new profile with a page of their own.
      const isOwn = key === null || url.startsWith(origin);
      targetId ??= isOwn ? id : null;
      others.add(id);
      if (targetId !== null && !hasDevTools) {
        others.delete(targetId);
        // Ctrl-N opens a window with an address bar, from which the key can be found out.
        for (const other of others) {
          devTools.call('Target.closeTarget', { targetId: other }).catch(() => {});
        }
        others.clear();
      }
      if (id === targetId && (key === null || (isOwn && url !== href))) {
        resolve();
      }
    };
    devTools.on('Target.targetCreated', look);
    devTools.on('Target.targetInfoChanged', look);
  });
  // On macOS a browser stays when its last window is closed.
  devTools.on('Target.targetDestroyed', (destroyed: DevToolsValues) => {
    if (destroyed.targetId === targetId) {
      void close();
    }
  });
  await devTools.call('Target.setDiscoverTargets', { discover: true });
  if (key) {
    // A phrase that was copied leaves the clipboard after a while, if the page may look whether it still lies there.
    await devTools.call('Browser.setPermission', {
      origin,
      permission: { name: 'clipboard-read' },
      setting: 'granted',
    });
    const cookie = { ...key, url: origin, httpOnly: true, sameSite: 'Strict' };
    await devTools.call('Storage.setCookies', { cookies: [cookie] });
  }
  await shown;
}
