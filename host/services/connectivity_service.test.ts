/*
 * Tests how the kinds of network are found and how changes are told. `linuxNetworks` reads small
 * copies of the `proc` and `sys` trees below a temporary root, and `networksOnWays` gets
 * interfaces and local addresses directly. The last two tests go through a running host, one with
 * the machine's real network and one with readings that the test sets under a fake timer.
 */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { type NetworkInterfaceInfo, tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { isOnline } from '#/core/network/is_online';
import type { ConnectivityKind } from '#/platform/connectivity/connectivity';
import { HostConnectivity } from '#/platform/connectivity/host_connectivity';
import { startLocalHost } from '../testing/local_host';
import { createConnectivityService, linuxNetworks, networksOnWays } from './connectivity_service';
import { createServiceTable } from './service_table';

// Restores the real timers even when the test that fakes them fails halfway.
afterEach(() => void vi.useRealTimers());

const routeHead = 'Iface\tDestination\tGateway \tFlags\tRefCnt\tUse\tMetric\tMask\t\tMTU\tWindow\tIRTT\n';
/**
 * Destination and mask are all zeros, so the route fits every address: this is the way out to the
 * internet.
 */
const defaultRoute = (name: string) => `${name}\t00000000\t010200C0\t0003\t0\t0\t0\t00000000\t0\t0\t0\n`;
/**
 * The mask is not zero and there is no gateway, so this route reaches one local subnet and says
 * nothing about being online.
 */
const localRoute = (name: string) => `${name}\t000011AC\t00000000\t0001\t0\t0\t0\t0000FFFF\t0\t0\t0\n`;
const zeros = '0'.repeat(32);
/**
 * Linux lists this entry even without any IPv6 network. Its destination is all zeros like that of
 * a default route, but it lies on `lo` and rejects what it gets, so the destination alone must not
 * decide.
 */
const unreachable = `${zeros} 00 ${zeros} 00 ${zeros} ffffffff 00000001 00000000 00200200       lo\n`;
/**
 * The same zero destination, but with a gateway and a real interface, so this one does lead out.
 */
const ipv6Default = (name: string) =>
  `${zeros} 00 ${zeros} 00 fe800000000000000000000000000001 00000400 00000006 00000000 00000003     ${name}\n`;
/**
 * Type 1 stands for Ethernet framing in Linux, and wifi interfaces report it as well.
 */
const ethernet = (name: string) => ({ [`sys/class/net/${name}/type`]: '1\n' });
/**
 * Differs from a cable only by `phy80211`, so that entry has to be looked at before the type
 * settles the matter.
 */
const wifi = (name: string) => ({ ...ethernet(name), [`sys/class/net/${name}/phy80211`]: '' });

/**
 * Each case has a title, the files by their path below the root, and the kinds expected. Files
 * that a case doesn't name don't exist, so the reader has to cope without either route table or
 * without `operstate`. A bridge with only a local route gives nothing, and a tunnel over wifi
 * gives both kinds, since each has a default route.
 */
const linuxCases: Array<[string, Record<string, string>, ConnectivityKind[]]> = [
  ['only the loopback', { 'proc/net/route': routeHead, 'proc/net/ipv6_route': unreachable }, []],
  [
    'a container bridge on a computer that is offline',
    { 'proc/net/route': routeHead + localRoute('docker0'), ...ethernet('docker0') },
    [],
  ],
  ['a cable', { 'proc/net/route': routeHead + defaultRoute('eth0'), ...ethernet('eth0') }, ['ethernet']],
  [
    'a pulled cable whose route is still there',
    {
      'proc/net/route': routeHead + defaultRoute('eth0'),
      ...ethernet('eth0'),
      'sys/class/net/eth0/operstate': 'down\n',
    },
    [],
  ],
  ['IPv6 alone', { 'proc/net/ipv6_route': unreachable + ipv6Default('wlan0'), ...wifi('wlan0') }, ['wifi']],
  [
    'a tunnel over wifi',
    {
      'proc/net/route': routeHead + defaultRoute('tun0') + defaultRoute('wlan0'),
      ...wifi('wlan0'),
      'sys/class/net/tun0/tun_flags': '0x1\n',
    },
    ['vpn', 'wifi'],
  ],
  [
    'a mobile modem',
    { 'proc/net/route': routeHead + defaultRoute('wwan0'), 'sys/class/net/wwan0/uevent': 'DEVTYPE=wwan\n' },
    ['mobile'],
  ],
];

test.each(linuxCases)('Linux: %s', async (_, files, kinds) => {
  const root = await mkdtemp(join(tmpdir(), 'wallet-net-'));
  for (const [name, text] of Object.entries(files)) {
    // The names contain folders, which must exist before the file can be written.
    await mkdir(dirname(join(root, name)), { recursive: true });
    await writeFile(join(root, name), text);
  }
  expect(await linuxNetworks(root)).toEqual(kinds);
  await rm(root, { recursive: true });
});

// Each row has a title, the address of each interface, the local address used on the way out, or
// null without one, and the kinds expected. Only the interface that holds this address counts, so
// a virtual switch is ignored in the first row but stands for the cable in the second. A
// link-local address is one the computer gave itself, so it is no sign of a network.
test.each<[string, Record<string, string>, string | null, ConnectivityKind[]]>([
  [
    'Windows on wifi with virtual machines',
    { 'vEthernet (WSL)': '172.20.0.1', 'Wi-Fi': '10.0.0.2' },
    '10.0.0.2',
    ['wifi'],
  ],
  [
    'Windows where a virtual switch has the cable',
    { 'vEthernet (External)': '10.0.0.2' },
    '10.0.0.2',
    ['ethernet'],
  ],
  ['Windows offline with virtual machines', { 'vEthernet (WSL)': '172.20.0.1' }, null, []],
  ['Windows with a cable that leads nowhere', { Ethernet: '169.254.7.7' }, '169.254.7.7', []],
  ['macOS with a mobile stick', { en0: 'fe80::1', ppp0: '10.64.0.2' }, '10.64.0.2', ['other']],
])('%s', (_, addresses, way, kinds) => {
  // Only `address` is filled in, so the result can rest on nothing but the interface's name and
  // address.
  const interfaces = Object.entries(addresses).map(([name, address]) => [
    name,
    [{ address } as NetworkInterfaceInfo],
  ]);
  // One way out is enough; the other is null in all rows.
  expect(networksOnWays([way, null], Object.fromEntries(interfaces))).toEqual(kinds);
});

test('whether there is a network is found out in the same way on Windows and macOS', async () => {
  const host = await startLocalHost((environment) => ({
    ...createServiceTable(environment),
    connectivity: createConnectivityService(environment),
  }));
  const { services } = await host.connect();
  // Sends the check down the path for other systems whatever the test runs on. The platform is
  // faked only around this one call, so that starting and stopping the host are not affected.
  const platform = vi.spyOn(process, 'platform', 'get').mockReturnValue('win32');
  const kinds = await services.connectivity.check();
  platform.mockRestore();
  // Compares only whether there is a network. The two paths tell kinds apart by different signs,
  // so the kinds themselves may differ.
  expect(isOnline(kinds)).toBe(isOnline(await linuxNetworks('/')));
  await host.stop();
});

test('a listener hears of each change once, of one failure once, and of nothing after it left', async () => {
  vi.useFakeTimers();
  // What the next look at the network will find; an error here is thrown instead.
  let reading: ConnectivityKind[] | Error = ['wifi'];
  const host = await startLocalHost((environment) => ({
    ...createServiceTable(environment),
    connectivity: createConnectivityService(environment, async () => {
      if (reading instanceof Error) {
        throw reading;
      }
      return reading;
    }),
  }));
  const connectivity = new HostConnectivity((await host.connect()).services.connectivity);
  const changes: ConnectivityKind[][] = [];
  const errors: unknown[] = [];
  const cancel = connectivity.onChange(
    (kinds) => changes.push(kinds),
    (error) => errors.push(error),
  );
  // Moves the fake time on and lets pending promises settle between timers. The same reading found
  // again must not be told twice.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(changes).toEqual([['wifi']]);
  // No network at all is an empty list in the service but reaches the listener as `none`.
  reading = [];
  await vi.advanceTimersByTimeAsync(10_000);
  // However often the reading fails in these ten seconds, only one error may arrive.
  reading = new Error('unreadable');
  await vi.advanceTimersByTimeAsync(10_000);
  reading = ['wifi'];
  await vi.advanceTimersByTimeAsync(10_000);
  // The command outweighs the reading, which is still wifi, so the listener hears of `mobile`.
  await host.control('connectivity.set', ['mobile']);
  await vi.advanceTimersByTimeAsync(10_000);
  cancel();
  // Comes after `cancel`, so nothing that follows from it may reach the two lists.
  await host.control('connectivity.set', null);
  await vi.advanceTimersByTimeAsync(10_000);
  // Wifi appears again after the failure because the last kind told before it was `none`.
  expect(changes).toEqual([['wifi'], ['none'], ['wifi'], ['mobile']]);
  expect(errors).toHaveLength(1);
  await host.stop();
});
