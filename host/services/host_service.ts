import type { HostEvents, HostServices } from '#/platform/host_services';
import type { ValueNotifier } from '#/toolkit/change_notifier';
import type { CloudSettings } from '../cloud/cloud_settings';

export interface HostLog {
  info(text: string): void;
  warn(text: string): void;
}

/**
 * Commands of the process that started this one, over its private channel: whole-app tests use them to move
 * the clock or to make an engine hang. Nothing that comes over the network can reach them.
 */
export interface HostControls {
  on(command: string, handler: (value: unknown) => unknown): void;
}

/** The data folder, as long as this host has it: another computer may take it over. */
export interface DataHold {
  /** Comes before every write. Throws when another host has the folder. */
  confirm(): Promise<void>;
  /** Resolves when another host has taken the folder. */
  readonly lost: Promise<void>;
}

/** What every service may know of the process it runs in. */
export interface HostEnvironment {
  /** Where this installation lies, with its package.json and ".env". */
  readonly projectFolder: string;
  readonly dataFolder: string;
  readonly hold: DataHold;
  /** Null: the user has no cloud. */
  readonly cloud: CloudSettings | null;
  readonly log: HostLog;
  readonly controls: HostControls;
  /** The program that people chose to show pages, or "none" for no window; null when they chose none. */
  readonly browser: string | null;
  /** More flags for the browser in which web pages run. */
  readonly webFlags: readonly string[];
  /** Where the host listens; null as long as it doesn't. */
  readonly port: () => number | null;
  /** Whether the device had a network when the page last asked. */
  readonly isOnline: ValueNotifier<boolean>;
}

/** One page that is connected. A reload ends its session and begins another. */
export interface PageSession {
  emit<E extends keyof HostEvents>(event: E, ...values: HostEvents[E]): void;
  /** Runs when the page went away: everything it held is closed then. The next page waits for it. */
  onEnd(release: () => void | Promise<void>): void;
}

/** A service lives as long as the host; `connect` gives one page its own face to it. */
export interface HostService<Face> {
  /** The face is a plain object: its own members, and nothing else, can be called by the page. */
  connect(session: PageSession): Face;
  /** Runs once when the host stops, after the last page's session ended. */
  close?(): Promise<void>;
}

export type HostServiceTable = { readonly [Name in keyof HostServices]: HostService<HostServices[Name]> };
