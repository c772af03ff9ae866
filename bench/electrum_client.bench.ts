import { ElectrumClient } from '#/core/network/electrum/electrum_client';
import { ElectrumEndpoint } from '#/core/network/electrum/electrum_endpoint';
import { HostSockets } from '#/platform/sockets/host_sockets';
import { startLocalHost } from '../host/testing/local_host';
import { ElectrumServer } from '../practice/bitcoin/electrum_server';
import type { Bench } from './bench';

export default [
  {
    name: '1,000 Electrum requests, 100 a batch',
    unit: 'ms',
    allowed: 1000,
    run: async () => {
      const host = await startLocalHost();
      const server = new ElectrumServer();
      await server.start();
      try {
        const sockets = new HostSockets((await host.connect()).services.sockets);
        const endpoint = ElectrumEndpoint.tryParse(server.address, false);
        return endpoint ? await timeBatches(new ElectrumClient(sockets, endpoint)) : Number.NaN;
      } finally {
        await server.stop();
        await host.stop();
      }
    },
  },
] satisfies Bench[];

/** The way a wallet asks for its history, the connection included. */
async function timeBatches(client: ElectrumClient): Promise<number> {
  const start = performance.now();
  for (let first = 0; first < 1000; first += 100) {
    await client.batch(
      Array.from({ length: 100 }, (_, index) => ['blockchain.block.header', [first + index]]),
    );
  }
  client.close();
  return performance.now() - start;
}
