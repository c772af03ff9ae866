/*
 * Runs ZanoAliasService with its real daemon client, registrations, registry and session, and
 * fakes only for HTTP, preferences, the clock and the wallets. Each test sets the daemon's answers
 * by method name, then acts through the service and looks at its result, the stored texts or the
 * wallet's name. Several tests hold an answer back to switch wallets or register in the middle of
 * a request, and others move the clock past the hour for which a registration stays pending.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeHttp } from '#/platform/http/fake_http';
import { HttpFailure } from '#/platform/http/http_client';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../coins/coin_type';
import { RpcException, WalletClosedException, WalletException } from '../error/exceptions';
import { BroadcastUncertainException } from '../error/transaction_errors';
import { JsonRpcClient } from '../network/json_rpc/json_rpc_client';
import { defaultNodeForCoin } from '../nodes/node_presets';
import { ActiveWalletStore } from '../registry/active_wallet_store';
import { WalletRegistry } from '../registry/wallet_registry';
import { WalletSessionManager } from '../session/wallet_session_manager';
import { parseJson } from '../utils/parse_json';
import { writeJson } from '../utils/write_json';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { AliasDaemon } from './alias_daemon';
import { AliasRegistrations } from './alias_registrations';
import { OwnedAliases } from './owned_aliases';
import { SessionZanoSwapOps } from './session_zano_swap_ops';
import { ZanoAliasService } from './zano_alias_service';

const minute = 60_000;
/**
 * Shared by all tests and not set back between them, so they should count from clock.now() and not
 * from a fixed time.
 */
const clock = new FakeClock();

let preferences: FakePreferences;
let registry: WalletRegistry;
let session: WalletSessionManager;
let wallet: FakeLifecycleWallet;
let aliases: ZanoAliasService;
/** What the daemon answers by method; a function runs first. */
let daemon: Record<string, unknown>;

beforeEach(async () => {
  preferences = new FakePreferences();
  registry = new WalletRegistry(preferences);
  for (const id of ['first', 'second']) {
    // Both wallets start out named after their ids, so a changed name shows that an alias, or the
    // reset of one, was applied.
    await registry.add({ id, coin: CoinType.zano, displayName: id, createdAt: 0 });
  }
  session = new WalletSessionManager();
  wallet = FakeLifecycleWallet.opened(CoinType.zano);
  session.begin('first', wallet);
  daemon = {};
  const http = new FakeHttp(async ({ body }) => {
    const { method } = parseJson(body) as { method: string };
    const answer = daemon[method];
    // An RpcException becomes an error inside a proper reply, as when a daemon refuses. Whatever
    // else is thrown leaves the fake as a failed request, as when the network is down.
    try {
      return { body: writeJson({ result: typeof answer === 'function' ? await answer() : answer }) };
    } catch (error) {
      if (error instanceof RpcException) {
        return { body: writeJson({ error: { code: -9, message: error.message } }) };
      }
      throw error;
    }
  });
  const nodes = { activeNode: defaultNodeForCoin };
  const owned = new OwnedAliases(preferences);
  const swapOps = new SessionZanoSwapOps(session);
  aliases = new ZanoAliasService({
    daemon: new AliasDaemon(nodes, (baseUrl) => new JsonRpcClient(http.clients, baseUrl)),
    registrations: new AliasRegistrations({ swapOps, owned, registry, clock }),
    session,
    activeWallet: new ActiveWalletStore(preferences, registry),
    registry,
    owned,
  });
});

/**
 * Reads the raw stored text, not the normalized list that OwnedAliases makes of it; null means
 * that the key is gone.
 */
const owned = (id: string) => preferences.getString(`owned_alias_${id}`);
const nameOf = (id: string) => registry.byId(id)?.displayName;
const listed = (...names: string[]) => ({
  status: 'OK',
  alias_info_list: names.map((alias) => ({ alias })),
});

test.each([
  ['@Alice ', 'OK', { found: true, address: 'ZxAlice', message: null }],
  ['alice', 'NOT_FOUND', { found: false, message: 'Alias not found' }],
  ['alice', 'BUSY', { found: false, message: 'Could not reach the network.' }],
  ['ab-c', 'OK', { found: false, message: 'Use lowercase a-z and 0-9 only.' }],
])('the address behind "%s" when the daemon says "%s"', async (text, status, resolution) => {
  // The last row gets "OK" and an address from the daemon and still has to fail, so its message
  // comes from the check of the typed text.
  daemon.get_alias_details = { status, alias_details: { address: status === 'OK' ? 'ZxAlice' : '' } };
  expect(await aliases.resolveAlias(text)).toMatchObject(resolution);
});

// refusalOf looks for "busy" in the error: with it the question stays open, without it the alias
// counts as nobody's.
test.each([
  ['Core is busy', 'Could not reach the network.'],
  ['Wrong param', 'Alias not found'],
])('a daemon that refuses with "%s"', async (error, message) => {
  daemon.get_alias_details = () => {
    throw new RpcException(error);
  };
  expect(await aliases.resolveAlias('alice')).toMatchObject({ found: false, message });
});

test('a daemon that does not know an alias is told from one that can not be asked', async () => {
  daemon.get_alias_details = () => {
    throw new HttpFailure('receiveTimeout', 'too late');
  };
  expect((await aliases.resolveAlias('alice')).message).toBe('Could not reach the network.');
});

test('the address of a wallet on another chain is sent to no node', async () => {
  session.begin('monero', FakeLifecycleWallet.opened(CoinType.monero));
  // The daemon would list an alias here, so an empty result can't come from its answer.
  daemon.get_alias_by_address = listed('alice');
  expect(await aliases.getMyAliases()).toEqual([]);
});

test('what an alias costs', async () => {
  // 10^12 atomic units are 1 ZANO; with the fee of 0.01 the total is 1.01.
  daemon.get_alias_reward = { reward: 10n ** 12n };
  expect((await aliases.getAliasReward('alice')).totalZano).toBe('1.01');
  daemon.get_alias_reward = { reward: 'free' };
  await expect(aliases.getAliasReward('alice')).rejects.toThrow('did not return a reward');
});

test('a registration names the wallet at once, and is forgotten when the chain never lists it', async () => {
  expect(await aliases.registerAlias('@Alice')).toMatchObject({ txId: 'tx-1' });
  expect([owned('first'), nameOf('first')]).toEqual(['alice', '@alice']);
  daemon.get_alias_by_address = { status: 'NOT_FOUND' };
  // A registration is pending for less than 60 minutes: at 59 it still counts, and two minutes
  // later, at 61, it doesn't.
  clock.advance(59 * minute);
  expect(await aliases.getMyAliases()).toEqual(['alice']);
  clock.advance(2 * minute);
  expect(await aliases.getMyAliases()).toEqual([]);
  expect([owned('first'), nameOf('first')]).toEqual([null, 'Zano Wallet']);
});

test('what the chain lists comes first and stays', async () => {
  await aliases.registerAlias('bobby1');
  daemon.get_alias_by_address = listed('Alice1');
  expect(await aliases.getMyAliases()).toEqual(['alice1', 'bobby1']);
  daemon.get_alias_by_address = listed('alice1', 'bobby1');
  // Two hours are well past the pending time, so bobby1 can only stay because the chain lists it
  // now. Its pending entry has done its work and is removed.
  clock.advance(120 * minute);
  expect(await aliases.getMyAliases()).toEqual(['alice1', 'bobby1']);
  expect(preferences.getString('alias_pending_registration_first')).toBeNull();
});

test.each([{ status: 'BUSY' }, { ...listed('carol1'), status: 'FAILED' }])(
  'a daemon that answers %j changes nothing',
  async (answer) => {
    await preferences.setString('owned_alias_first', 'alice,@Bob');
    daemon.get_alias_by_address = answer;
    expect(await aliases.getMyAliases()).toEqual(['alice', 'bob']);
    expect(owned('first')).toBe('alice,@Bob');
  },
);

test('aliases remembered by an address move to the wallet', async () => {
  await preferences.setString('owned_alias_zano-address', 'alice');
  daemon.get_alias_by_address = listed('alice');
  await aliases.getMyAliases();
  expect([owned('zano-address'), owned('first')]).toEqual([null, 'alice']);
});

test('what was asked for one wallet is not written under the next', async () => {
  const answer = Promise.withResolvers<object>();
  daemon.get_alias_by_address = () => answer.promise;
  const asking = aliases.getMyAliases();
  // The switch must come after the first wallet was asked for its address; otherwise the request
  // would be about the second wallet from the start.
  await expect.poll(() => wallet.calls).toContainEqual(['getAddress']);
  session.begin('second', FakeLifecycleWallet.opened(CoinType.zano));
  answer.resolve(listed('alice'));
  await asking;
  expect([owned('first'), owned('second'), nameOf('second')]).toEqual([null, null, 'second']);
});

test('an alias that is registered while the chain is asked is not forgotten', async () => {
  const answer = Promise.withResolvers<object>();
  // Resolves when the request reaches the daemon. The registration thus begins after the question
  // was sent, and the "NOT_FOUND" that follows is older than the alias it seems to deny.
  const asked = Promise.withResolvers<void>();
  daemon.get_alias_by_address = () => {
    asked.resolve();
    return answer.promise;
  };
  const asking = aliases.getMyAliases();
  await asked.promise;
  await aliases.registerAlias('alice1');
  answer.resolve({ status: 'NOT_FOUND' });
  expect(await asking).toEqual(['alice1']);
  expect(owned('first')).toBe('alice1');
});

test('no other wallet pays for an alias', async () => {
  // Holding the address back puts the change of wallets between reading the address and paying,
  // where #register asks isStillOpen. The empty list of calls below proves that the next wallet
  // was asked for nothing.
  const reading = wallet.holdNext('getAddress');
  const registering = aliases.registerAlias('alice1');
  const next = FakeLifecycleWallet.opened(CoinType.zano);
  session.begin('second', next);
  reading.resolve();
  await expect(registering).rejects.toThrow(WalletClosedException);
  expect(next.calls).toEqual([]);
});

test('a registration that is paid for succeeds, though it can not be remembered', async () => {
  // Writing fails from here on. #remember logs that and goes on, so the caller still gets the id
  // of the transaction.
  preferences.fail = () => new Error('the disk is full');
  expect(await aliases.registerAlias('alice1')).toMatchObject({ txId: 'tx-1' });
});

test('an alias that may be paid for is known to be so, also after a crash, until it is sure to be lost', async () => {
  const answer = wallet.holdNext('registerAlias');
  const registering = aliases.registerAlias('alice1');
  // The pending entry is made before the wallet is asked to pay, so the doubt is known while the
  // answer is still held back.
  await expect.poll(() => aliases.unclearAlias).toBe('alice1');
  expect(preferences.saved.has('alias_pending_registration_first')).toBe(true);
  // Only this kind of error leaves the pending entry in place; after others #register takes it out
  // again.
  answer.reject(new BroadcastUncertainException('no answer'));
  await expect(registering).rejects.toThrow(BroadcastUncertainException);
  daemon.get_alias_by_address = { status: 'NOT_FOUND' };
  clock.advance(59 * minute);
  // The two answers differ on purpose: the alias isn't listed as the wallet's own, yet a new
  // registration could pay for it twice.
  expect([await aliases.getMyAliases(), aliases.unclearAlias]).toEqual([[], 'alice1']);
  clock.advance(2 * minute);
  expect(aliases.unclearAlias).toBeNull();
});

test('after a registration with the clock a month ahead, its doubt ends within the hour', async () => {
  const month = 30 * 24 * 60 * minute;
  clock.setWall(clock.now() + month);
  wallet.failNext('registerAlias', new BroadcastUncertainException('no answer'));
  await expect(aliases.registerAlias('alice1')).rejects.toThrow(BroadcastUncertainException);
  expect(aliases.unclearAlias).toBe('alice1');
  // The stored time now lies 30 days ahead. By the wall clock alone it would stay pending until a
  // month and an hour had passed; the elapsed time noted at the registration makes it 59 minutes
  // old after the first advance and 61 after the second.
  clock.setWall(clock.now() - month);
  clock.advance(59 * minute);
  expect(aliases.unclearAlias).toBe('alice1');
  clock.advance(2 * minute);
  expect(aliases.unclearAlias).toBeNull();
});

test('so it does when the clock was put right while the app was closed', async () => {
  const nextMonth = clock.now() + 30 * 24 * 60 * minute;
  // Written straight to the preferences, so no elapsed time is known for it, as after a restart. A
  // time from the future then counts as now, and getMyAliases stores the corrected time.
  await preferences.setString('alias_pending_registration_first', `{"alice1":${nextMonth}}`);
  daemon.get_alias_by_address = { status: 'NOT_FOUND' };
  await aliases.getMyAliases();
  expect(aliases.unclearAlias).toBe('alice1');
  expect(preferences.getString('alias_pending_registration_first')).toBe(`{"alice1":${clock.now()}}`);
  clock.advance(61 * minute);
  expect(aliases.unclearAlias).toBeNull();
});

test('an alias that was refused can be registered again', async () => {
  wallet.failNext('registerAlias', new RpcException('not enough money'));
  await expect(aliases.registerAlias('alice1')).rejects.toThrow(RpcException);
  // The entry is removed before the error is passed on, so the doubt is already gone when the
  // rejection arrives.
  expect(aliases.unclearAlias).toBeNull();
});

test('who asks for the aliases during a registration hears how it ended', async () => {
  daemon.get_alias_by_address = { status: 'NOT_FOUND' };
  const answer = wallet.holdNext('registerAlias');
  const registering = aliases.registerAlias('alice1');
  const asking = aliases.getMyAliases();
  // The daemon doesn't list the alias, so it can only be in the answer if the question waited for
  // the registration to end.
  answer.resolve();
  expect(await asking).toEqual(['alice1']);
  await registering;
});

test('only a Zano wallet can register', async () => {
  // The wallet id stays "first", which the registry holds as a Zano wallet; the refusal comes from
  // what the open wallet can do.
  session.begin('first', FakeLifecycleWallet.opened(CoinType.monero));
  await expect(aliases.registerAlias('alice1')).rejects.toThrow(
    new WalletException('Swaps are only available on Zano'),
  );
});
