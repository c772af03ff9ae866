import { existsSync } from 'node:fs';
import { readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { MoneroApi } from '#/core/wallet/monero/monero_api';
import { isMoneroCacheDamage, isMoneroKeysFileDamage } from '#/core/wallet/monero/monero_damage';
import { HostEngines } from '#/platform/engines/host_engines';
import { type LocalHost, startLocalHost } from '../../testing/local_host';

let host: LocalHost;
let engine: MoneroApi;
beforeAll(async () => {
  host = await startLocalHost();
});
beforeEach(async () => {
  engine = new MoneroApi(await new HostEngines(await host.connect()).start('monero'));
});
test('x', async () => {
  let t = performance.now();
  const lap = (n: string) => {
    console.log(n, Math.round(performance.now() - t));
    t = performance.now();
  };
  const w = await engine.call('createWallet', '/support/a', 'pw');
  lap('create');
  console.log(
    await engine.call('status', w),
    await engine.call('errorString', w),
    await engine.call('address', w),
    await engine.call('seed', w, ''),
  );
  const s2 = await engine.call('seed', w, 'off');
  lap('offset');
  const r = await engine.call('recoveryWallet', '/support/b', 'pw', s2, 5, 'off');
  lap('recover');
  console.log(
    await engine.call('errorString', r),
    await engine.call('address', r),
    await engine.call('getRefreshFromBlockHeight', r),
    await engine.call('history', r),
    await engine.call('addressValid', await engine.call('address', r)),
  );
  console.log(await engine.call('store', r));
  lap('store');
  console.log(host.log);
});
afterAll(() => host.stop());
