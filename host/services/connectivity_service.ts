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
  return process.platform === 'linux' ? linuxNetworks('/') : networksByName(networkInterfaces());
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

const kindsByName: ReadonlyArray<readonly [RegExp, ConnectivityKind]> = [
  // Networks between this computer and its own virtual machines, or to devices close by.
  [/^(vEthernet|VirtualBox|VMware|vmnet|vmenet|bridge|awdl|llw|anpi)/i, 'none'],
  [/^(utun|ipsec|ppp|tun|tap|wg)/i, 'vpn'],
  [/^(wi-?fi|wlan)/i, 'wifi'],
  [/^ethernet/i, 'ethernet'],
];

/** macOS and Windows: the name is all there is to tell the kind from. */
export function networksByName(
  interfaces: Readonly<Record<string, readonly NetworkInterfaceInfo[] | undefined>>,
): ConnectivityKind[] {
  const kinds = Object.entries(interfaces)
    .filter(([, addresses = []]) =>
      addresses.some(({ internal, address }) => !internal && !isLinkLocal(address)),
    )
    .map(([name]) => kindsByName.find(([pattern]) => pattern.test(name))?.[1] ?? 'other')
    .filter((kind) => kind !== 'none');
  // A tunnel keeps its address while nothing is left to carry it.
  return kinds.every((kind) => kind === 'vpn') ? [] : unique(kinds);
}

function isLinkLocal(address: string): boolean {
  return /^(169\.254\.|fe[89ab])/i.test(address);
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
