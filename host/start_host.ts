import { ticketPrefix } from '#/platform/bridge_protocol';
import { AccessKeys } from './access_keys';
import { DataFolder } from './data_folder';
import type { HostEnvironment } from './host_service';
import { type HostServer, type HostServerOptions, type PageSource, startHostServer } from './host_server';
import { releaseAll } from './release_all';
import { createServiceTable } from './service_table';
import type { Settings } from './settings';
import { StartError } from './start_error';

export interface Host {
  readonly origin: string;
  /** The app's address with the secret of this start. */
  readonly address: string;
  /** Whether a page uses the services now. */
  readonly hasPage: boolean;
  /** The app's address for one use. */
  createTicketAddress(): string;
  stop(): Promise<void>;
}

export interface HostOptions extends Omit<HostEnvironment, 'dataFolder'> {
  readonly settings: Settings;
  readonly page: PageSource;
  readonly keys?: AccessKeys;
}

/** Throws a `StartError` when the person who starts it has to change something first. */
export async function startHost(options: HostOptions): Promise<Host> {
  const { settings, page, log, controls, keys = new AccessKeys() } = options;
  const folder = await DataFolder.open(settings.dataFolder);
  const services = createServiceTable({ dataFolder: folder.path, log, controls });
  const server = await listen({ page, services, keys, log }, settings.port, folder.lastPort);
  await folder.notePort(server.port);
  return {
    origin: server.origin,
    address: `${server.origin}/#${keys.secret}`,
    get hasPage() {
      return server.hasPage;
    },
    createTicketAddress: () => `${server.origin}/#${ticketPrefix}${keys.createTicket()}`,
    async stop() {
      await server.close();
      await releaseAll(
        'the host',
        Object.values(services).map((service) => () => service.close?.()),
        log,
      );
      folder.release();
    },
  };
}

async function listen(
  options: Omit<HostServerOptions, 'port'>,
  fixedPort: number | null,
  lastPort: number | null,
): Promise<HostServer> {
  const port = fixedPort ?? lastPort ?? 0;
  try {
    return await startHostServer({ ...options, port });
  } catch (error) {
    if (fixedPort === null && port !== 0) {
      return startHostServer({ ...options, port: 0 });
    }
    throw new StartError(`Port ${port} can not be used: ${(error as Error).message}`);
  }
}
