import { randomBytes } from 'node:crypto';
import {
  type HostServer,
  type HostServerOptions,
  type PageSource,
  startHostServer,
} from './page/host_server';
import { releaseAll } from './release_all';
import type { HostEnvironment } from './services/host_service';
import { createServiceTable } from './services/service_table';
import type { Settings } from './settings';
import { StartError } from './start_error';
import { DataFolder } from './storage/data_folder';

export interface Host {
  readonly origin: string;
  /** The app's address with the secret of this start. */
  readonly address: string;
  /** Whether a page uses the services now. */
  readonly hasPage: boolean;
  stop(): Promise<void>;
}

export interface HostOptions extends Omit<HostEnvironment, 'dataFolder'> {
  readonly settings: Pick<Settings, 'dataFolder' | 'port'>;
  readonly page: PageSource;
}

/** Throws a `StartError` when the person who starts it has to change something first. */
export async function startHost({ settings, page, ...environment }: HostOptions): Promise<Host> {
  const { log } = environment;
  const secret = randomBytes(32).toString('hex');
  const folder = await DataFolder.open(settings.dataFolder);
  const services = createServiceTable({ ...environment, dataFolder: folder.path });
  const releaseData = async () => {
    await releaseAll(
      'the host',
      Object.values(services).map((service) => () => service.close?.()),
      log,
    );
    folder.release();
  };
  let server: HostServer;
  try {
    server = await listen({ page, services, secret, log }, settings.port, folder.lastPort);
    await folder.noteUse(server.port);
  } catch (error) {
    await releaseData();
    throw error;
  }
  return {
    origin: server.origin,
    address: `${server.origin}/#${secret}`,
    get hasPage() {
      return server.hasPage;
    },
    async stop() {
      await server.close();
      await releaseData();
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
