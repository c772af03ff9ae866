/*
 * Runs the gateway against a fake HTTP layer in which the node and the web server share one
 * answer, `reply`. Each test sets `reply`, asks, changes it and asks again: an old value then
 * proves that the answer was remembered, a new one that it was fetched. Time moves only through
 * the fake clock, and `beforeEach` makes a new gateway with empty caches.
 */
import { beforeEach, expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { defaultNodeForCoin } from '#/core/nodes/node_presets';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeHttp } from '#/platform/http/fake_http';
import { HttpFailure } from '#/platform/http/http_client';
import { CompanionDaemonGateway } from './companion_daemon_gateway';

const gold = { asset_id: 'gold', ticker: 'GLD' };
let clock: FakeClock;
let http: FakeHttp;
let gateway: CompanionDaemonGateway;
/** What the node gives as "result", or the list as its whole document. Undefined: nobody answers. */
let reply: unknown;

beforeEach(() => {
  clock = new FakeClock();
  // Calls to the node are JSON-RPC and carry a body, so the answer is wrapped in `result`; the
  // whitelist is fetched without one and gets `reply` as it is.
  http = new FakeHttp(({ body }) => {
    if (reply === undefined) {
      throw new HttpFailure('receiveTimeout', 'no answer');
    }
    return { body: JSON.stringify(body ? { result: reply } : reply) };
  });
  gateway = new CompanionDaemonGateway({
    nodes: { activeNode: defaultNodeForCoin },
    http: http.clients,
    clock,
    webApiUrl: 'https://zano-api.example',
  });
});

test('an asset is asked for once in ten minutes; one that nobody knows each time', async () => {
  reply = { status: 'NOT_FOUND' };
  expect(await gateway.getAssetDescriptor('gold')).toBeNull();
  reply = { asset_descriptor: gold };
  expect(await gateway.getAssetDescriptor('gold')).toEqual(gold);
  // From here the node is silent, so the descriptor can only come from the cache, and that of ZANO
  // from the gateway itself.
  reply = undefined;
  expect(await gateway.getAssetDescriptor('gold')).toEqual(gold);
  expect(await gateway.getAssetDescriptor(VerifiedAssets.zano.id)).toMatchObject({ decimal_point: 12 });
  // One millisecond past the ten minutes. The failure reaches the caller; the expired value
  // doesn't stand in for it.
  clock.advance(600_001);
  await expect(gateway.getAssetDescriptor('gold')).rejects.toThrow('timed out');
});

test.each([
  [{ status: 'OK', alias_info_list: [{ alias: 'first' }, { alias: 'second' }] }, 'first'],
  [{ status: 'OK', alias_info: { alias: 'only' } }, 'only'],
  [{ status: 'NOT_FOUND', alias_info: { alias: 'old' } }, ''],
  [undefined, ''],
])('the alias in %j is "%s", for a minute', async (told, alias) => {
  reply = told;
  expect(await gateway.getAliasByAddress('Zx1')).toBe(alias);
  reply = { status: 'OK', alias_info: { alias: 'new' } };
  // The empty text is kept for its minute too, even the one that stands for a failed call.
  expect(await gateway.getAliasByAddress('Zx1')).toBe(alias);
  clock.advance(60_001);
  expect(await gateway.getAliasByAddress('Zx1')).toBe('new');
});

test('the list of known assets always has ZANO, and anything else than a list is a failure', async () => {
  reply = [gold];
  await expect(gateway.getWhitelist()).rejects.toThrow('Malformed asset whitelist');
  // This succeeds with no time passed, so the failure before it was not remembered.
  reply = { assets: [gold] };
  expect(await gateway.getWhitelist()).toEqual([gold, expect.objectContaining({ ticker: 'ZANO' })]);
  expect(http.requests.at(-1)?.url).toBe('https://zano-api.example/assets_whitelist.json');
});
