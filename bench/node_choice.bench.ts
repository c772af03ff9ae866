/*
 * Measures how long the automatic mode takes to choose an Ethereum node when half of the ten don't
 * answer. The nodes are local ones with set delays, and the requests go through a local host as
 * device. `timeChoice` prepares the nodes, times the choice alone and then checks that the fastest
 * live node won, so a quick but wrong choice gives no figure.
 */
import { setMaxListeners } from 'node:events';
import { Env } from '#/config/env';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkInfoImpl } from '#/core/network/network_info';
import { NodeLatencyProbe } from '#/core/nodes/node_latency_probe';
import { NodeSelectionService } from '#/core/nodes/node_selection_service';
import { probeStrategies } from '#/core/nodes/probes/probe_strategies';
import { AppLogger } from '#/core/utils/logger';
import { FakeConnectivity } from '#/platform/connectivity/fake_connectivity';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { HostSockets } from '#/platform/sockets/host_sockets';
import { startLocalHost } from '../host/testing/local_host';
import { EthereumNode } from '../practice/ethereum/ethereum_node';
import type { Bench } from './bench';

export default [
  {
    name: 'Choice among ten nodes, half of them dead',
    unit: 'ms',
    allowed: 1000,
    run: async () => {
      const host = await startLocalHost();
      const nodes = Array.from({ length: 10 }, () => new EthereumNode());
      await Promise.all(nodes.map((node) => node.start()));
      try {
        const { services } = await host.connect();
        const device = { http: hostHttpClients(services.http), sockets: new HostSockets(services.sockets) };
        return await timeChoice(device, nodes);
      } finally {
        // Two of the nodes were stopped before, so `stop` is called on them a second time here.
        await Promise.all(nodes.map((node) => node.stop()));
        await host.stop();
      }
    },
  },
] satisfies Bench[];

/** Every other node is dead: in turn one that refuses connections and one that takes them and says nothing. */
async function timeChoice(
  device: Parameters<typeof probeStrategies>[0],
  nodes: readonly EthereumNode[],
): Promise<number> {
  // One client sends the requests to all nodes at once.
  setMaxListeners(100);
  AppLogger.init(() => {});
  // The array becomes a list with commas in the template. The addresses are read here, before some
  // of the nodes are stopped below.
  await Env.load(async () => `ETH_NODES=${nodes.map(({ url }) => url)}`);
  for (const [index, node] of nodes.entries()) {
    // Delays fall from 100 ms for node 0 to 10 ms for node 9. Nodes 1, 5 and 9 are silent, and 3
    // and 7 are stopped. That leaves 0, 2, 4, 6 and 8, of which node 8 is the fastest with 20 ms.
    node.delayMs = 100 - 10 * index;
    node.isSilent = index % 4 === 1;
    if (index % 4 === 3) {
      await node.stop();
    }
  }
  const service = new NodeSelectionService({
    preferences: new FakePreferences(),
    probe: new NodeLatencyProbe(async () =>
      probeStrategies(device, {
        heliusKey: '',
        // Ethereum is the one coin asked for, so this probe just has to be there.
        zcashServerProbe: () => Promise.reject(new Error('not asked')),
      }),
    ),
    networkInfo: new NetworkInfoImpl(new FakeConnectivity()),
    reconnector: { reconnect: async () => false },
  });
  const start = performance.now();
  await service.selectAutomaticMode(CoinType.ethereum);
  const time = performance.now() - start;
  // Node 9 has the shorter delay but is silent. If the delays or the dead nodes change, this index
  // has to change too.
  if (service.activeNode(CoinType.ethereum).url !== nodes[8]?.url) {
    throw new Error('Another node than the fastest was chosen.');
  }
  return time;
}
