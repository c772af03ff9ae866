/*
 * Checks that decoy wallets survive when a phone starts with stores that don't belong together,
 * such as today's files with older preferences or secrets. The stores are recorded once before all
 * tests, at three moments, and each test mixes them into a phone of its own. Most tests then run
 * `endBrokenDecoyChanges`, the clean-up that could take a listed decoy for an unfinished one, and
 * compare the decoys with those recorded.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { createWalletToken } from '#/core/lifecycle/add/create_wallet';
import { CreateWalletParams } from '#/core/lifecycle/add/create_wallet_params';
import { newWalletIdentity } from '#/core/lifecycle/add/new_wallet_identity';
import { hashQuickly } from '#/core/lifecycle/testing/hash_quickly';
import { FiledWallet, type KeptStores, newPhone, TestPhone } from '#/core/lifecycle/testing/test_phone';
import { unfinishedDecoysKey } from '#/core/profile/decoy_profiles';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { profileSwitcherToken } from '#/core/session/profile_switcher';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { duressServiceToken } from './domain/duress_service';
import { endBrokenDecoyChanges } from './late_decoy_profiles';

const decoy = '0123456789ab';
const listKey = `profile.${decoy}.wallet_registry_v1`;

// Has to give the same id as `decoy`, from which `listKey` and the notes are made.
vi.mock('./data/new_profile_id', () => ({ newProfileId: () => '0123456789ab' }));
vi.mock('#/core/lifecycle/builders/build_ffi_wallet', () => ({
  buildFfiWallet: async (location: never) => new FiledWallet(location),
  warmUpChain: async () => {},
}));

/** The phone while duress mode was being set up, with one decoy, and today, with a second one. */
let [duringSetUp, older, today] = [newPhone, newPhone, newPhone];
let decoys: readonly string[];

// Both set-ups begin from the same `real` stores, so the one that breaks off leaves no trace in
// `older` and `today`.
beforeAll(async () => {
  hashQuickly();
  const first = await TestPhone.start(newPhone);
  await createAtOne(CoinType.zano);
  const real = await first.kept();
  const broken = await TestPhone.start(real);
  // Writes after the fifth fail, which ends the set-up halfway with its note on unfinished decoys
  // still in the secrets.
  broken.failsAt = (write) => write > 5;
  await enable().catch(() => {});
  duringSetUp = await broken.kept();
  const phone = await TestPhone.start(real);
  await enable();
  older = await phone.kept();
  await duress().addDecoy(CoinType.solana);
  decoys = await decoyIds();
  today = await phone.kept();
});
beforeEach(hashQuickly);
afterEach(() => {
  sl.reset();
  vi.restoreAllMocks();
});

const duress = () => sl.get(duressServiceToken);
const enable = () =>
  duress().enable({ pin: '222222', turnOffBiometrics: true, walletIds: new Set(['zano_1']) });
/**
 * Sorted, so that comparisons don't hang on the order in which decoys are listed.
 */
const decoyIds = async () => (await duress().status()).decoys.map(({ id }) => id).toSorted();

/**
 * The clock stands at 1, which gives the wallet the id 'zano_1' that `enable` picks. A second call
 * for the same coin aims at the same id again.
 */
function createAtOne(coin: CoinType) {
  const identity = newWalletIdentity(coin, sl.get(walletRegistryToken), { now: () => 1 });
  return sl.get(createWalletToken).call(new CreateWalletParams({ ...identity, pin: '111111' }));
}

/**
 * Puts a note in the secrets as if adding these wallets to the decoy profile had not been
 * finished. The map is copied, because the recorded stores are shared by the tests.
 */
function withNote(kept: KeptStores, walletIds: readonly string[]): KeptStores {
  const note = JSON.stringify([{ profileId: decoy, isWholeProfile: false, walletIds }]);
  return { ...kept, secrets: new Map(kept.secrets).set(unfinishedDecoysKey, note) };
}

/**
 * Cuts off the end of the stored list, so that it is there but can't be read as a whole.
 */
function withDamagedList(kept: KeptStores): KeptStores {
  const list = kept.preferences.get(listKey);
  const value = String(list?.value).slice(0, -9);
  return { ...kept, preferences: new Map(kept.preferences).set(listKey, { kind: 'string', value }) };
}

// The stores are given as functions because this table is built before `beforeAll` has recorded
// them.
test.each<[string, () => KeptStores]>([
  ['without any list', () => ({ ...today, preferences: new Map() })],
  ['with an older list', () => ({ ...today, preferences: older.preferences })],
  ['with a damaged list, and a note that was not removed', () => withDamagedList(withNote(today, decoys))],
])('a start %s shows every decoy before it can be deleted', async (_, kept) => {
  await TestPhone.start(kept());
  await endBrokenDecoyChanges();
  expect(await duress().decoysLostWithLastWallet()).toBe(2);
  expect(await decoyIds()).toEqual(decoys);
});

// The old secrets carry the note of the broken set-up, so the clean-up has a reason to delete. It
// must leave today's files alone, or the decoys would be gone when today's secrets return.
test('secrets from the time of the set-up cost no decoy once the newer ones are back', async () => {
  expect(duringSetUp.secrets.has(unfinishedDecoysKey)).toBe(true);
  const phone = await TestPhone.start({ ...today, secrets: duringSetUp.secrets });
  await endBrokenDecoyChanges();
  const { files, preferences } = await phone.kept();
  expect([...files.keys()]).toEqual(expect.arrayContaining([...today.files.keys()]));
  // Files and preferences are those that the first start left behind; just the secrets are today's
  // again.
  await TestPhone.start({ ...today, files, preferences });
  expect(await decoyIds()).toEqual(decoys);
});

// The note names both decoys and 'tron_5', which no list has. Deleting fails at the first start,
// so the note is needed again, but by then it may name no listed wallet: the second start has the
// older list, without the second decoy. Both decoys must remain, and the file of 'tron_5' must go.
test('a clean-up that has to be tried again forgets the wallets that are listed', async () => {
  const remains = '/support/wallet_tron_5';
  const files = new Map(today.files).set(remains, 'keys');
  const phone = await TestPhone.start(withNote({ ...today, files }, [...decoys, 'tron_5']));
  vi.spyOn(sl.get(deviceToken).files, 'delete').mockRejectedValue(new Error('in use'));
  await endBrokenDecoyChanges();
  const next = await TestPhone.start({ ...(await phone.kept()), preferences: older.preferences });
  await endBrokenDecoyChanges();
  expect(await decoyIds()).toEqual(decoys);
  expect((await next.kept()).files.has(remains)).toBe(false);
});

// With the decoy profile active and the clock at 1 again, the new wallet would be another
// 'zano_1', the id of a wallet in the real profile. It has to be refused without a change to files
// or secrets.
test('after the clock was set back, a new wallet takes no id of another profile', async () => {
  const phone = await TestPhone.start(today);
  await sl.get(profileSwitcherToken).activate(decoy);
  const session = sl.get(walletSessionManagerToken);
  session.recordPinEntered(session.lockGeneration);
  expect(await createAtOne(CoinType.zano)).toMatchObject({ ok: false });
  const { files, secrets } = await phone.kept();
  expect([files, secrets]).toEqual([today.files, today.secrets]);
});
