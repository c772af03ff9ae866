/*
 * Checks how lists of connection kinds become the two answers of `NetworkInfoImpl`, and that its
 * stream leaves out repeats.
 */
import { expect, test } from 'vitest';
import type { ConnectivityKind } from '#/platform/connectivity/connectivity';
import { FakeConnectivity } from '#/platform/connectivity/fake_connectivity';
import { NetworkInfoImpl } from './network_info';

// A VPN beside mobile data changes nothing, while Wi-Fi or Ethernet beside it ends "mobile data
// only".
test.each<[kinds: ConnectivityKind[], isConnected: boolean, isCellularOnly: boolean]>([
  [[], false, false],
  [['none'], false, false],
  [['wifi'], true, false],
  [['mobile'], true, true],
  [['mobile', 'vpn'], true, true],
  [['mobile', 'wifi'], true, false],
  [['ethernet', 'mobile'], true, false],
])('%j: connected %j, mobile data only %j', async (kinds, isConnected, isCellularOnly) => {
  const connectivity = new FakeConnectivity();
  connectivity.change(...kinds);
  const info = new NetworkInfoImpl(connectivity);
  expect([await info.isConnected(), await info.isCellularOnly()]).toEqual([isConnected, isCellularOnly]);
});

test('each listener hears of changes only', async () => {
  const connectivity = new FakeConnectivity();
  const info = new NetworkInfoImpl(connectivity);
  const told: boolean[] = [];
  const cancel = info.cellularOnlyChanges.listen((isCellularOnly) => told.push(isCellularOnly));
  await Promise.resolve();
  // 'none' gives false, 'mobile' true, the added VPN true again and so nothing new, and 'wifi'
  // false. The last change comes after the cancel and is not heard.
  connectivity.change('none');
  connectivity.change('mobile');
  connectivity.change('mobile', 'vpn');
  connectivity.change('wifi');
  cancel();
  connectivity.change('mobile');
  expect(told).toEqual([false, true, false]);
});
