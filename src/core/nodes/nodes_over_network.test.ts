/*
 * Runs the probes of each coin over real connections to practice servers on this machine, and at
 * the end the whole node selection on top of them. Requests pass from the probe through the HTTP
 * and socket clients to a local host, whose services open the connections. Zcash has no such
 * server here: a function answers from a map of latencies. Each test gets a new host and a new
 * probe, so nothing that a probe remembers carries over. Time is real, so tests check whether a
 * node answered and not how fast.
 */
import { setMaxListeners } from 'node:events';
import { createSecureContext } from 'node:tls';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Env } from '#/config/env';
import { FakeConnectivity } from '#/platform/connectivity/fake_connectivity';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { HostSockets } from '#/platform/sockets/host_sockets';
import { delay } from '#/toolkit/timers';
import { createHttpService } from '../../../host/services/http_service';
import { createServiceTable } from '../../../host/services/service_table';
import { createSocketsService } from '../../../host/services/sockets_service';
import {
  createCertificateAuthority,
  type IssuedCertificate,
} from '../../../host/testing/certificate_authority';
import { type LocalHost, startLocalHost } from '../../../host/testing/local_host';
import { ElectrumServer } from '../../../practice/bitcoin/electrum_server';
import { bitcoinCashRules } from '../../../practice/bitcoin/local_chain/bitcoin_cash_rules';
import { LocalChain } from '../../../practice/bitcoin/local_chain/local_chain';
import { EthereumNode } from '../../../practice/ethereum/ethereum_node';
import { MoneroDaemon } from '../../../practice/monero/monero_daemon';
import type { ChainNode } from '../../../practice/servers/local_server';
import { startServer } from '../../../practice/servers/start_server';
import { SolanaNode } from '../../../practice/solana/solana_node';
import { TronNode } from '../../../practice/tron/tron_node';
import { ZanoDaemon } from '../../../practice/zano/zano_daemon';
import { type CoinName, CoinType } from '../coins/coin_type';
import { NetworkInfoImpl } from '../network/network_info';
import { AppLogger } from '../utils/logger';
import { DaemonNode } from './daemon_node';
import { buildNodeFailover } from './node_failover';
import { NodeLatencyProbe } from './node_latency_probe';
import { NodeSelectionService } from './node_selection_service';
import { probeStrategies } from './probes/probe_strategies';

// One client sends the requests to all nodes at once.
setMaxListeners(100);

/**
 * Both services of the host get its certificate as their CA, so they accept what it issues,
 * provided that the name fits.
 */
const authority = createCertificateAuthority();

/**
 * The type demands an entry for each coin but Zcash, so a new coin doesn't compile until it has a
 * server here.
 */
const servers: Record<Exclude<CoinName, 'zcash'>, (certificate?: IssuedCertificate) => ChainNode> = {
  zano: (certificate) => new ZanoDaemon(certificate),
  monero: (certificate) => new MoneroDaemon(certificate),
  bitcoin: (certificate) => new ElectrumServer(new LocalChain(), certificate),
  ethereum: (certificate) => new EthereumNode(certificate),
  tron: (certificate) => new TronNode(certificate),
  bitcoinCash: (certificate) => new ElectrumServer(new LocalChain(bitcoinCashRules), certificate),
  solana: (certificate) => new SolanaNode(certificate),
};
const coins = Object.keys(servers) as (keyof typeof servers)[];

let host: LocalHost;
let probe: NodeLatencyProbe;
let lines: string[];
/** Servers of Zcash by address: how long they take. */
let zcashLatencies: Map<string, number>;

// The order follows the dependencies: the host first, then its services, the clients built on
// them, the strategies, and the probe last.
beforeEach(async () => {
  lines = [];
  AppLogger.init(({ message }) => lines.push(message));
  zcashLatencies = new Map();
  const secureContext = createSecureContext({ ca: authority.certificate });
  // The two entries after the spread replace those of the table. Placed before it, they would be
  // overwritten and the CA would be unknown.
  host = await startLocalHost((environment) => ({
    ...createServiceTable(environment),
    http: createHttpService(environment, { secureContext }),
    sockets: createSocketsService(environment, { secureContext }),
  }));
  const { services } = await host.connect();
  const sockets = new HostSockets(services.sockets);
  const strategies = probeStrategies(
    { http: hostHttpClients(services.http), sockets },
    {
      heliusKey: '',
      // A URL that is not in the map fails like a server without a route. Deleting an entry is
      // therefore how a test switches a Zcash server off.
      zcashServerProbe: async (url) => {
        const latency = zcashLatencies.get(url);
        if (latency === undefined) {
          throw new Error('no route');
        }
        await delay(latency);
        return { chainName: 'main', blockHeight: 3_000_000, consensusBranchId: 'c8e71055', latency };
      },
    },
  );
  probe = new NodeLatencyProbe(async () => strategies);
});

afterEach(async () => {
  // Gives performance.now back its real clock, which the test of the wrong chain replaces.
  vi.restoreAllMocks();
  AppLogger.init();
  await Env.load(async () => '');
  await host.stop();
});

function nodeAt(name: CoinName, url: string): DaemonNode {
  return DaemonNode.custom(CoinType.byName(name) as CoinType, url) as DaemonNode;
}

test.each(coins)('%s: a node tells its height, its chain and its failures', async (name) => {
  const server = await startServer(servers[name]());
  const node = nodeAt(name, server.url);
  // Latency is reduced to whether there was one, because its value differs from run to run.
  const outcome = async (deadline = 5_000) => {
    const { latency, height, wrongChain } = await probe.probe(node, { deadline });
    return { answers: latency !== null, height, wrongChain };
  };
  // For Solana the probe tells a tenth of the server's own count: 500 there would be 50 here.
  const height = name === 'solana' ? server.height / 10 : server.height;
  expect(await outcome()).toEqual({ answers: true, height, wrongChain: false });

  // A server of Electrum that breaks the protocol is of no use to anyone.
  server.sendsGarbage = true;
  const isElectrum = server instanceof ElectrumServer;
  // The nodes that speak HTTP did answer, so they keep their latency and lack only the height.
  // Garbage must not pass for another chain either.
  expect(await outcome()).toEqual({ answers: !isElectrum, height: null, wrongChain: false });
  server.sendsGarbage = false;

  server.isSilent = true;
  expect(await outcome(300)).toEqual({ answers: false, height: null, wrongChain: false });
  // The deadline of 300 ms ends both kinds of probe, but with Electrum it surfaces as a failure of
  // the probe, and with the others as a timeout.
  expect(lines.at(-1)).toMatch(isElectrum ? /probe failed for .* within 300 ms$/ : /probe timed out for /);
  server.isSilent = false;

  // An answer that never ends must be cut off by the deadline as well, and leaves no latency
  // although something had arrived.
  server.isEndless = true;
  expect(await outcome(300)).toEqual({ answers: false, height: null, wrongChain: false });
  server.isEndless = false;

  server.isLimited = true;
  // The height is left open here; what counts is that a node that limits its callers is neither
  // dead nor on another chain.
  expect(await outcome()).toMatchObject({ answers: true, wrongChain: false });
  await server.stop();
  expect(await outcome()).toEqual({ answers: false, height: null, wrongChain: false });
  expect(lines.at(-1)).toContain(' probe failed for ');
});

test.each([
  { name: 'zano', asked: 'getinfo', times: 4 },
  { name: 'monero', asked: 'get_info', times: 4 },
  { name: 'ethereum', asked: 'eth_chainId', times: 4 },
  { name: 'tron', asked: '/wallet/getblockbynum', times: 1 },
  { name: 'solana', asked: 'getGenesisHash', times: 1 },
  { name: 'bitcoin', asked: 'blockchain.block.header', times: 1 },
  { name: 'bitcoinCash', asked: 'blockchain.block.header', times: 2 },
] as const)('$name: a node of another chain is found out', async ({ name, asked, times }) => {
  const server = await startServer(servers[name]());
  server.isOnWrongChain = true;
  const node = nodeAt(name, server.url);
  // The second round shows that the verdict holds, and lets the count below tell whether it was
  // asked for anew.
  for (const _attempt of [1, 2]) {
    expect(await probe.probe(node)).toMatchObject({ height: null, wrongChain: true });
  }
  // Tron, Solana and Bitcoin show one request for two probes, so the second reused what the first
  // had learnt. Zano, Monero and Ethereum show two for each probe.
  expect(server.requests.filter((request) => request === asked)).toHaveLength(times);
  server.isOnWrongChain = false;
  // Moves the clock on by 30 seconds, so that a remembered verdict is too old to be used and the
  // corrected node is asked again.
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 30_000);
  expect(await probe.probe(node), 'put right').toMatchObject({ healthy: true });
});

test.each([
  { version: '2.2.3.607' },
  { is_hardfok_active: [true, true, true, true, true, true, true, false] },
])('a Zano node that is old or still catching up is not fit, and on no other chain: %o', async (fault) => {
  const server = await startServer(new ZanoDaemon());
  // Read before the method is replaced, so the new one can return the usual answer with only the
  // faulty field changed.
  const info = server.methods.getinfo?.(null);
  server.methods.getinfo = () => Object.assign({}, info, fault);
  const { latency, height, wrongChain } = await probe.probe(nodeAt('zano', server.url));
  expect({ answers: latency !== null, height, wrongChain }).toEqual({
    answers: true,
    height: null,
    wrongChain: false,
  });
});

test.each(['bitcoin', 'ethereum'] as const)(
  '%s: a certificate for another name ends the connection',
  async (name) => {
    const right = await startServer(servers[name](authority.issue(['127.0.0.1'])));
    // Issued by the same authority, so the name is the only thing wrong with it.
    const wrong = await startServer(servers[name](authority.issue(['elsewhere.test'])));
    expect((await probe.probe(nodeAt(name, right.url))).healthy).toBe(true);
    expect((await probe.probe(nodeAt(name, wrong.url))).latency).toBeNull();
    // The connection must end before any request is sent, not just before an answer is used.
    expect(wrong.requests).toEqual([]);
  },
);

test('each coin takes the fastest of three nodes, remembers it, and goes on without it', async () => {
  // The first server, which is the default, is the slowest. The pick must move to the second, and
  // the failover after it to the third.
  const delays = [400, 0, 200];
  const running = new Map<string, ChainNode>();
  const urls = new Map<CoinType, string[]>();
  for (const name of coins) {
    const started = await Promise.all(delays.map(() => startServer(servers[name]())));
    for (const [index, server] of started.entries()) {
      server.delayMs = delays[index] ?? 0;
      running.set(server.url, server);
    }
    urls.set(
      CoinType.byName(name) as CoinType,
      started.map(({ url }) => url),
    );
  }
  const zcashUrls = delays.map((latency) => `https://zcash-${latency}.test:443`);
  zcashUrls.forEach((url, index) => void zcashLatencies.set(url, delays[index] ?? 0));
  urls.set(CoinType.zcash, zcashUrls);
  // Gives one line for each coin, its ticker followed by "_NODES=" and the three URLs joined with
  // commas.
  await Env.load(async () => [...urls].map(([{ ticker }, list]) => `${ticker}_NODES=${list}`).join('\n'));

  const preferences = new FakePreferences();
  const start = () =>
    new NodeSelectionService({
      preferences,
      probe,
      networkInfo: new NetworkInfoImpl(new FakeConnectivity()),
      reconnector: { reconnect: async () => false },
    });
  // The first service picks and is dropped. The second one knows the winners only from the shared
  // preferences.
  await start().autoPickFastest();
  const service = start();
  const survives = async ([coin, [, fastest = '', second]]: [CoinType, string[]]) => {
    expect(service.activeNode(coin).url).toBe(fastest);
    // Zcash has no entry in `running`, so this does nothing for it, and deleting its latency takes
    // the server away instead. For the other coins the deletion has no effect.
    await running.get(fastest)?.stop();
    zcashLatencies.delete(fastest);
    expect(await buildNodeFailover(service, coin)(fastest, new Set())).toBe(second);
    // Another new service proves that the failover also stored its node, even though the
    // reconnector here reports that no wallet has moved.
    expect(start().activeNode(coin).url).toBe(second);
  };
  await Promise.all([...urls].map(survives));
});
