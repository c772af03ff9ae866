import { onTestFinished } from 'vitest';
import { HostDatabases } from '#/platform/databases/host_databases';
import { HostEngines } from '#/platform/engines/host_engines';
import { HostFileSystem } from '#/platform/files/host_file_system';
import type { HostLink } from '#/platform/host_link';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { HostSockets } from '#/platform/sockets/host_sockets';
import { HostWebSockets } from '#/platform/web_sockets/host_web_sockets';
import { startLocalHost } from '../../../../host/testing/local_host';
import type { LifecycleWallet } from '../lifecycle_wallet';

/** The real host services under an app that can be killed. All of it ends with the test. */
export async function startKillableApp() {
  const host = await startLocalHost();
  onTestFinished(() => host.stop());
  let services = servicesOf(await host.connect());
  return {
    host,
    /** For the wallets. After `kill` they are others, so take them for each wallet anew. */
    get services() {
      return services;
    },
    /** Nothing that its wallets still do reaches anything. The next ones find their files. */
    async kill(): Promise<void> {
      services = servicesOf(await host.connect());
    },
    closeWithTest(wallet: LifecycleWallet): void {
      const own = services;
      onTestFinished(() => {
        const closing = wallet.close();
        return own === services ? closing : undefined; // What was killed never gets done.
      });
    },
  };
}

function servicesOf(link: HostLink) {
  const { databases, http, sockets, webSockets } = link.services;
  return {
    databases: new HostDatabases(databases),
    engines: new HostEngines(link),
    files: new HostFileSystem(link),
    http: hostHttpClients(http),
    sockets: new HostSockets(sockets),
    webSockets: new HostWebSockets(webSockets),
  };
}
