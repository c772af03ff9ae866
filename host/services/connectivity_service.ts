import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { access, readFile } from 'node:fs/promises';
import { type NetworkInterfaceInfo, networkInterfaces } from 'node:os';
import { join } from 'node:path';
import { isOnline } from '#/core/network/is_online';
import type { ConnectivityKind } from '#/platform/connectivity/connectivity';
import type { ConnectivityHost } from '#/platform/connectivity/connectivity_host';
import type { HostEnvironment, HostService } from './host_service';
import { cutNetwork } from './network/cut_network';

const kindNames: readonly unknown[] = ['none', 'mobile', 'wifi', 'ethernet', 'vpn', 'other'];

export function createConnectivityService(
  environment: HostEnvironment,
  readNetworks: () => Promise<ConnectivityKind[]> = machineNetworks,
): HostService<ConnectivityHost> {
  let given: ConnectivityKind[] | null = null;
  environment.controls.on('connectivity.set', async (value) => {
    if (value !== null && !isKinds(value)) {
      throw new TypeError('Connectivity is a list of kinds, or null for what the machine has.');
    }
    given = value;
    await cutNetwork(value !== null && !isOnline(value));
    environment.isOnline.value = value === null || isOnline(value);
  });
  return {
    connect: () => ({
      async check() {
        const kinds = given ?? (await readNetworks());
        environment.isOnline.value = isOnline(kinds);
        return kinds.length > 0 ? kinds : ['none'];
      },
    }),
  };
}

function isKinds(value: unknown): value is ConnectivityKind[] {
  return Array.isArray(value) && value.every((kind) => kindNames.includes(kind));
}

async function machineNetworks(): Promise<ConnectivityKind[]> {
  if (process.platform === 'linux') {
    return linuxNetworks('/');
  }
  const ways = await Promise.all([wayTo('udp4', '192.0.2.1'), wayTo('udp6', '2001:db8::1')]);
  return networksOnWays(ways, networkInterfaces());
}

/**
 * The interfaces through which a default route leads. An address alone says nothing: the bridges of containers
 * and virtual machines keep theirs on a computer that is offline.
 */
export async function linuxNetworks(root: string): Promise<ConnectivityKind[]> {
  const [ipv4, ipv6] = await Promise.all([
    textOrEmpty(join(root, 'proc/net/route')),
    textOrEmpty(join(root, 'proc/net/ipv6_route')),
  ]);
  const names = new Set<string>();
  for (const line of ipv4.split('\n').slice(1)) {
    const [name, destination, , flags, , , , mask] = line.split(/\s+/);
    if (name && destination === '00000000' && mask === '00000000' && isUsable(flags)) {
      names.add(name);
    }
  }
  for (const line of ipv6.split('\n')) {
    const [, prefixLength, , , , , , , flags, name] = line.trim().split(/\s+/);
    if (name && prefixLength === '00' && isUsable(flags)) {
      names.add(name);
    }
  }
  const kinds = await Promise.all([...names].map((name) => linuxKind(join(root, 'sys/class/net', name))));
  return unique(kinds.filter((kind) => kind !== 'none'));
}

/** Up, and not a route that only says "unreachable". */
function isUsable(flags = '0'): boolean {
  const bits = Number.parseInt(flags, 16);
  return (bits & 0x1) !== 0 && (bits & 0x200) === 0;
}

async function linuxKind(folder: string): Promise<ConnectivityKind> {
  const [state, type, events, isWireless, isTunnel] = await Promise.all([
    textOrEmpty(join(folder, 'operstate')),
    textOrEmpty(join(folder, 'type')),
    textOrEmpty(join(folder, 'uevent')),
    exists(join(folder, 'phy80211')),
    exists(join(folder, 'tun_flags')),
  ]);
  if (state.trim() === 'down') {
    return 'none';
  }
  if (isWireless) {
    return 'wifi';
  }
  if (events.includes('DEVTYPE=wwan')) {
    return 'mobile';
  }
  if (isTunnel || events.includes('DEVTYPE=wireguard')) {
    return 'vpn';
  }
  return type.trim() === '1' ? 'ethernet' : 'other';
}

/**
 * The address that this computer has on its way to another one; null when the system knows no way. Nothing is sent: a
 * socket for datagrams only chooses its way when it connects.
 */
async function wayTo(type: 'udp4' | 'udp6', address: string): Promise<string | null> {
  const socket = createSocket(type);
  try {
    socket.connect(53, address);
    await once(socket, 'connect');
    return socket.address().address;
  } catch {
    return null;
  } finally {
    socket.close();
  }
}

/** That of an open socket without a way, and those that a computer gives itself when no network does. */
const leadsNowhere = /^(0\.0\.0\.0$|::$|169\.254\.|fe[89ab])/i;

const kindsByName: ReadonlyArray<readonly [RegExp, ConnectivityKind]> = [
  [/^(utun|ipsec|tun|tap|wg)/i, 'vpn'],
  [/^(wi-?fi|wlan)/i, 'wifi'],
  // The one with a "v" is a switch for virtual machines, which can take the place of the network card.
  [/^v?ethernet/i, 'ethernet'],
];

/** macOS and Windows: the name is all there is to tell the kind from, and doesn't say whether a network leads anywhere. */
export function networksOnWays(
  ways: ReadonlyArray<string | null>,
  interfaces: Readonly<Record<string, readonly NetworkInterfaceInfo[] | undefined>>,
): ConnectivityKind[] {
  const kindOf = (way: string) => {
    const found = Object.entries(interfaces).find(([, addresses = []]) =>
      addresses.some(({ address }) => address === way),
    );
    return kindsByName.find(([pattern]) => pattern.test(found?.[0] ?? ''))?.[1] ?? 'other';
  };
  return unique(
    ways
      .filter((way) => way !== null)
      .filter((way) => !leadsNowhere.test(way))
      .map(kindOf),
  );
}

function unique(kinds: ConnectivityKind[]): ConnectivityKind[] {
  return [...new Set(kinds)].sort();
}

async function textOrEmpty(path: string): Promise<string> {
  try {
    return await readFile(path, 'utf8');
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') {
      return '';
    }
    throw error;
  }
}

async function exists(path: string): Promise<boolean> {
  return access(path).then(
    () => true,
    () => false,
  );
}
