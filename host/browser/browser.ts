import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  accessSync,
  constants,
  existsSync,
  mkdirSync,
  readFileSync,
  readlinkSync,
  rmdirSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { homedir } from 'node:os';
import { delimiter, dirname, isAbsolute, join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { jsonMember } from '#/core/utils/json_member';
import { isRunning } from '../children/is_running';
import { DevToolsPipe } from './devtools_pipe';

/** How long a browser may take to end in order before it is ended by force. */
const closeLimitMs = 3_000;

const linuxNames = [
  'chromium',
  'google-chrome-stable',
  'google-chrome',
  'microsoft-edge-stable',
  'microsoft-edge',
  'brave-browser',
  'brave',
  'vivaldi-stable',
  'vivaldi',
  'opera',
  'chromium-browser',
];
const linuxFolders = ['/usr/bin', '/usr/local/bin', '/snap/bin'];
const macNames = ['Google Chrome', 'Chromium', 'Microsoft Edge', 'Brave Browser', 'Vivaldi', 'Opera'];
const windowsPaths = [
  'Google\\Chrome\\Application\\chrome.exe',
  'Chromium\\Application\\chrome.exe',
  'Microsoft\\Edge\\Application\\msedge.exe',
  'BraveSoftware\\Brave-Browser\\Application\\brave.exe',
  'Vivaldi\\Application\\vivaldi.exe',
];

/** Installed browsers of the Chromium family, the first choice first. */
export function findBrowsers(): string[] {
  return usualPlaces().filter((path) => {
    try {
      accessSync(path, constants.X_OK);
      return true;
    } catch {
      return false;
    }
  });
}

function usualPlaces(): string[] {
  const { env, platform } = process;
  if (platform === 'win32') {
    const roots = [env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA];
    return windowsPaths.flatMap((path) => roots.filter((root) => root).map((root) => `${root}\\${path}`));
  }
  if (platform === 'darwin') {
    return macNames.flatMap((name) =>
      ['', homedir()].map((root) => `${root}/Applications/${name}.app/Contents/MacOS/${name}`),
    );
  }
  const folders = new Set([...(env.PATH ?? '').split(delimiter), ...linuxFolders]);
  return linuxNames.flatMap((name) => [...folders].filter(isAbsolute).map((folder) => join(folder, name)));
}

/** What a new profile begins with, beside what all have: as the browser itself writes it into its files. */
export interface BrowserPreferences {
  readonly ofProfile?: Readonly<Record<string, unknown>>;
  readonly ofBrowser?: Readonly<Record<string, unknown>>;
  /** Whether people may open the tools for developers, also in a profile that is there already. Default: true. */
  readonly allowsDevTools?: boolean;
}

/** As the browser counts. */
const devTools = { usual: 0, never: 2 };

/** A browser process of our own. When this process is killed its pipe closes, and the browser ends too. */
export interface Browser {
  readonly devTools: DevToolsPipe;
  /** Resolves when the process has ended, whoever ended it, with the last line that it printed. */
  readonly ended: Promise<string>;
  close(): Promise<void>;
  /** Ends it at once, whatever it has not written yet. */
  kill(): Promise<void>;
}

export function startBrowser(
  program: string,
  profileFolder: string,
  flags: readonly string[],
  preferences: BrowserPreferences = {},
  output: 'ignore' | 'inherit' = 'ignore',
): Browser {
  const profile = profilePlace(program, profileFolder);
  removeSocket(profile);
  writeProfile(profile, preferences);
  const child = spawn(
    program,
    [
      ...flags,
      `--user-data-dir=${profile}`,
      '--remote-debugging-pipe',
      '--no-first-run',
      '--no-default-browser-check',
      '--disable-extensions',
      '--hide-crash-restore-bubble',
      // Else Linux asks for the password of the keyring, although the profile keeps nothing there.
      '--password-store=basic',
    ],
    // In a group of its own: the terminal's Ctrl-C reaches only the host, which ends everything in order.
    { stdio: ['ignore', output, 'pipe', 'pipe', 'pipe'], detached: process.platform !== 'win32' },
  );
  let lastWords = '';
  child.stderr?.on('data', (text) => {
    lastWords = `${text}`.trim().split('\n').at(-1) || lastWords;
  });
  const ended = new Promise<string>((resolve) => {
    child.once('error', (error) => resolve(error.message));
    child.once('exit', () => {
      removeSocket(profile);
      resolve(lastWords);
    });
  });
  const devTools = new DevToolsPipe(child.stdio[3] as Writable, child.stdio[4] as Readable);
  const kill = async () => {
    if (child.pid !== undefined && child.exitCode === null && child.signalCode === null) {
      // With all that the program started: often it is a script that starts the browser.
      process.kill(process.platform === 'win32' ? child.pid : -child.pid, 'SIGKILL');
      await ended;
    }
  };
  return {
    devTools,
    ended,
    async close() {
      // A browser that can't be asked has ended, or is ended below.
      devTools.call('Browser.close').catch(() => {});
      await Promise.race([ended, wait(closeLimitMs, null, { ref: false })]);
      await kill();
    },
    kill,
  };
}

/** A browser that came as a snap may write only below a folder of its own. */
export function profilePlace(program: string, folder: string): string {
  const snap = /^\/snap\/bin\/([\w-]+)/.exec(program)?.[1];
  if (!snap) {
    return folder;
  }
  const id = createHash('sha256').update(folder).digest('hex').slice(0, 16);
  return join(homedir(), 'snap', snap, 'common', `rivevir-ovuvor-${id}`);
}

/** One that was killed leaves a folder among the system's temporary files. Its profile says where, and who uses it. */
function removeSocket(profile: string): void {
  try {
    const [user] = /\d+$/.exec(readlinkSync(join(profile, 'SingletonLock'))) ?? [];
    const folder = dirname(readlinkSync(join(profile, 'SingletonSocket')));
    if (user && !isRunning(Number(user))) {
      for (const name of ['SingletonSocket', 'SingletonCookie']) {
        rmSync(join(folder, name), { force: true });
      }
      rmdirSync(folder);
    }
  } catch {
    // It has ended in order.
  }
}

/** The browser must never offer to keep what a person types here: it may be a recovery phrase. */
function writeProfile(
  folder: string,
  { allowsDevTools = true, ofBrowser, ofProfile }: BrowserPreferences,
): void {
  const file = join(folder, 'Default', 'Preferences');
  const isNew = !existsSync(file);
  if (isNew) {
    mkdirSync(dirname(file), { recursive: true, mode: 0o700 });
    if (ofBrowser) {
      writeFileSync(join(folder, 'Local State'), JSON.stringify(ofBrowser));
    }
  }
  const preferences = isNew
    ? {
        ...ofProfile,
        credentials_enable_service: false,
        autofill: { profile_enabled: false, credit_card_enabled: false },
      }
    : readPreferences(file);
  const { usual, never } = devTools;
  const availability = allowsDevTools ? usual : never;
  const chosen = jsonMember(preferences, 'devtools');
  if (isNew || (jsonMember(chosen, 'availability') ?? usual) !== availability) {
    writeFileSync(file, JSON.stringify({ ...preferences, devtools: { ...Object(chosen), availability } }));
  }
}

/** The browser begins anew with what it can't read. */
function readPreferences(file: string): object {
  try {
    return Object(JSON.parse(readFileSync(file, 'utf8')));
  } catch {
    return {};
  }
}
