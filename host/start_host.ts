import { randomBytes } from 'node:crypto';
import { ValueNotifier } from '#/toolkit/change_notifier';
import {
  type HostServer,
  type HostServerOptions,
  type PageSource,
  startHostServer,
} from './page/host_server';
import { browsersRefuse } from './page/refused_ports';
import { releaseAll } from './release_all';
import type { HostEnvironment, HostServiceTable } from './services/host_service';
import { createServiceTable } from './services/service_table';
import type { Settings } from './settings';
import { StartError } from './start_error';
import { DataFolder, describeTrouble } from './storage/data_folder';

export interface Host {
  readonly origin: string;
  readonly secret: string;
  /** The app's address with the secret of this start. */
  readonly address: string;
  /** Whether a page uses the services now. */
  readonly hasPage: boolean;
  /** Resolves when another host has taken the data over. This one serves nobody any more, and writes nothing. */
  readonly takenOver: Promise<void>;
  stop(): Promise<void>;
}

export interface HostOptions
  extends Omit<HostEnvironment, 'browser' | 'dataFolder' | 'hold' | 'isOnline' | 'port' | 'webFlags'> {
  readonly settings: Pick<Settings, 'dataFolder' | 'port'> & Partial<Pick<Settings, 'browser' | 'webFlags'>>;
  readonly page: PageSource;
}

/** Throws a `StartError` when the person who starts it has to change something first. */
export async function startHost({ settings, page, ...environment }: HostOptions): Promise<Host> {
  const { log } = environment;
  const secret = randomBytes(32).toString('hex');
  const folder = await DataFolder.open(settings.dataFolder, log);
  const { path, hold } = folder;
  let services: HostServiceTable;
  let port: number | null = null;
  try {
    services = createServiceTable({
      ...environment,
      dataFolder: path,
      hold,
      browser: settings.browser ?? null,
      webFlags: settings.webFlags ?? [],
      port: () => port,
      isOnline: new ValueNotifier(true),
    });
  } catch (error) {
    await folder.release();
    throw describeTrouble(path, error as NodeJS.ErrnoException);
  }
  const releaseData = async () => {
    await releaseAll(
      'the host',
      Object.values(services).map((service) => () => service.close?.()),
      log,
    );
    await folder.release();
  };
  let server: HostServer;
  try {
    server = await listen({ page, services, secret, log }, settings.port, hold.port);
    port = server.port;
    await hold.notePort(port);
  } catch (error) {
    await releaseData();
    throw error;
  }
  return {
    origin: server.origin,
    secret,
    address: `${server.origin}/#${secret}`,
    get hasPage() {
      return server.hasPage;
    },
    takenOver: hold.lost.then(() => server.handOver()),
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
  const wanted = fixedPort ?? lastPort ?? 0;
  const port = browsersRefuse(wanted) ? 0 : wanted;
  if (port !== wanted) {
    options.log.warn(`Browsers open no page at port ${wanted}, so another one is taken.`);
  }
  try {
    return await startHostServer({ ...options, port });
  } catch (error) {
    if (fixedPort === null && port !== 0) {
      return startHostServer({ ...options, port: 0 });
    }
    throw new StartError(`Port ${port} can not be used: ${(error as Error).message}`);
  }
}
