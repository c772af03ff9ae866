import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { createHostLink, type MessagePort } from '#/platform/bridge_protocol';
import type { HostLink } from '#/platform/host_link';
import { ValueNotifier } from '#/toolkit/change_notifier';
import { connectPage } from '../page/page_connection';
import type { HostEnvironment, HostServiceTable } from '../services/host_service';
import { createServiceTable } from '../services/service_table';
import { makeAppFolders } from '../storage/app_folders';
import { ownFolder } from './own_folder';

export interface LocalHost {
  readonly dataFolder: string;
  /** Lines that the host logged. */
  readonly log: string[];
  /** A page connects; a page that was connected before has ended first, as after a reload. */
  connect(): Promise<HostLink>;
  /** Runs a command as the process that started the host would. */
  control(command: string, value?: unknown): Promise<unknown>;
  /** Stops the services and starts them again over the same data, or over what `between` makes of it. */
  restart(between?: () => Promise<void>): Promise<void>;
  stop(): Promise<void>;
}

/**
 * The real host services in this process, over a temporary folder and without a network: everything still
 * passes through the bridge's own encoding. Give `services` to replace the whole table.
 */
export async function startLocalHost(
  services: (environment: HostEnvironment) => HostServiceTable = createServiceTable,
): Promise<LocalHost> {
  const dataFolder = await mkdtemp(join(tmpdir(), 'wallet-host-'));
  const log: string[] = [];
  const handlers = new Map<string, (value: unknown) => unknown>();
  const environment: HostEnvironment = {
    projectFolder: dataFolder,
    dataFolder,
    hold: ownFolder,
    cloud: null,
    browser: null,
    webFlags: [],
    port: () => null,
    log: { info: (text) => log.push(text), warn: (text) => log.push(text) },
    controls: { on: (command, handler) => handlers.set(command, handler) },
    isOnline: new ValueNotifier(true),
  };
  makeAppFolders(dataFolder);
  let table = services(environment);
  let endPage: () => Promise<void> = async () => {};

  const stopServices = async () => {
    await endPage();
    endPage = async () => {};
    for (const service of Object.values(table)) {
      await service.close?.();
    }
  };
  return {
    dataFolder,
    log,
    async connect() {
      await endPage();
      const [hostPort, pagePort] = portPair();
      const page = connectPage(table, hostPort, environment.log);
      const link = createHostLink(pagePort);
      endPage = async () => {
        link.close();
        // As over a socket, what the page had sent arrives before its end.
        await setImmediate();
        await page.end();
      };
      return link;
    },
    async control(command, value) {
      const handler = handlers.get(command);
      if (!handler) {
        throw new Error(`No control command "${command}"`);
      }
      return handler(value);
    },
    async restart(between) {
      await stopServices();
      await between?.();
      makeAppFolders(dataFolder);
      table = services(environment);
    },
    async stop() {
      await stopServices();
      await rm(dataFolder, { recursive: true, force: true });
    },
  };
}

function portPair(): [MessagePort, MessagePort] {
  const listeners: Array<(bytes: Uint8Array) => void> = [];
  const port = (own: 0 | 1): MessagePort => ({
    send: (bytes) => {
      // A copy, because the encoder may use its buffer again.
      const message = bytes.slice();
      queueMicrotask(() => listeners[1 - own]?.(message));
    },
    onMessage: (listener) => {
      listeners[own] = listener;
    },
  });
  return [port(0), port(1)];
}
