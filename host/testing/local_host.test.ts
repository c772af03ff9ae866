/*
 * Starts a host, connects a page and reads the app's name through the link's own encoding.
 */
import { expect, test } from 'vitest';
import { startLocalHost } from './local_host';

test('a page reaches the host services through the bridge', async () => {
  const host = await startLocalHost();
  const link = await host.connect();
  expect(await link.services.packageInfo.read()).toMatchObject({ appName: 'Rivevir Ovuvor' });
  await host.stop();
});
