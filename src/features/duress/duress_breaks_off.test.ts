/*
 * Drives changes of the duress mode on a test phone whose writes can be made to fail, and checks
 * what the next start finds. The fault moves on by one write per attempt until a run needs fewer
 * writes than the step, so each write of a change gets its turn. Starting states are built through
 * the service itself and kept in `phones`, so the attempts at one change begin with the same
 * stores. The helpers reach everything through `sl` and therefore see the phone that was started
 * last, which makes the order of starts and checks matter.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { deleteWalletToken } from '#/core/lifecycle/remove/delete_wallet';
import { hashQuickly } from '#/core/lifecycle/testing/hash_quickly';
import { FiledWallet, type KeptStores, newPhone, TestPhone } from '#/core/lifecycle/testing/test_phone';
import { unfinishedDecoysKey } from '#/core/profile/decoy_profiles';
import { ProfileId } from '#/core/profile/profile_id';
import { profileIndexStoreToken } from '#/core/profile/profile_index_store';
import { profilePreferencesToken } from '#/core/profile/profile_preferences';
import { profileVaultToken } from '#/core/profile/profile_vault';
import { WalletRegistry } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { type DuressService, duressServiceToken } from './domain/duress_service';
import type { DuressState } from './domain/duress_status';

// Vitest hoists this above the imports, so the lifecycle code imported here already gets the
// replaced builder and no engine is started. `FiledWallet` is read only when a wallet is built,
// not while the factory runs.
vi.mock('#/core/lifecycle/builders/build_ffi_wallet', () => ({
  buildFfiWallet: async (location: never) => new FiledWallet(location),
  warmUpChain: async () => {},
}));

const pin = '111111';
const duressPin = '222222';
/**
 * The part before the underscore must be a coin's name, because `addRealWallets` derives the coin
 * from it: 'bitcoin_2' gives 'bitcoin'. The position becomes `createdAt`, and the first two are
 * the ones that get decoys.
 */
const realWallets = ['zano_1', 'bitcoin_2', 'monero_3'];

/** The phone before each change, by the state of its duress mode. */
const phones = new Map<DuressState, KeptStores>();

beforeEach(hashQuickly);
afterEach(() => {
  sl.reset();
  vi.restoreAllMocks();
});

const duress = () => sl.get(duressServiceToken);
/**
 * Mirrors zano_1 and bitcoin_2 but not monero_3, so a set-up phone has two decoys next to three
 * real wallets. The last test counts on that number.
 */
const enable = (duress: DuressService) =>
  duress.enable({ pin: duressPin, turnOffBiometrics: true, walletIds: new Set(realWallets.slice(0, 2)) });

/**
 * Builds a state from the one below it and remembers the result. 'none' is a new phone with real
 * wallets, 'on' adds the set-up to that, and 'off' adds the set-up and then turns it off.
 */
async function phoneWith(state: DuressState): Promise<KeptStores> {
  const known = phones.get(state);
  if (known) {
    return known;
  }
  // The inner `phoneWith('none')` may start a phone of its own. It is awaited before the outer
  // start, so the calls below work on the outer phone.
  const phone = await TestPhone.start(state === 'none' ? newPhone : await phoneWith('none'));
  if (state === 'none') {
    await addRealWallets();
  } else {
    await enable(duress());
  }
  if (state === 'off') {
    await duress().turnOff();
  }
  const kept = await phone.kept();
  phones.set(state, kept);
  return kept;
}

/**
 * Gives each wallet a file, a path, a password, a coin and a record. `findFaults` asks for the
 * file and the password, `readRealWallets` for the file and the record's name.
 */
async function addRealWallets(): Promise<void> {
  const storage = sl.get(secureStorageToken);
  const registry = registryOf(ProfileId.real);
  await sl.get(profileVaultToken).writeSlot(0, pin);
  // Gives the set-up something to turn off. The first test later expects it to be on again exactly
  // where the set-up ended in 'none'.
  await storage.setBiometricEnabled('primary', true);
  for (const [createdAt, id] of realWallets.entries()) {
    const coin = CoinType.byName(id.split('_')[0] ?? '') ?? CoinType.zano;
    await sl.get(deviceToken).files.writeText(`/support/wallet_${id}`, `keys of ${id}`);
    await storage.saveWalletFilePath(id, `/support/wallet_${id}`);
    await storage.saveWalletPassword(id, `password of ${id}`);
    await storage.saveWalletCoin(id, coin);
    await registry.add({ id, coin, displayName: `My ${id}`, createdAt });
  }
}

/**
 * Makes a new registry at each call, so a check doesn't lean on one that was built before the
 * phone was started again.
 */
const registryOf = (id: string) => new WalletRegistry(sl.get(profilePreferencesToken).view(id));

/** What nobody owns, and wallets that nobody could open. */
async function findFaults({ databases, files, preferences, secrets }: KeptStores): Promise<string[]> {
  const index = await sl.get(profileIndexStoreToken).read();
  const decoys = index.descendantsOf(ProfileId.real);
  const wallets = [ProfileId.real, ...decoys].flatMap((id) => registryOf(id).all.map((wallet) => wallet.id));
  // Ownership goes by substring: `wallet_password_zano_1` belongs to zano_1 because it contains
  // that id. What carries neither a known wallet, nor a decoy profile, nor 'primary' counts as
  // left behind.
  const isOwned = (name: string) => [...wallets, ...decoys, 'primary'].some((owner) => name.includes(owner));
  // A wallet needs both its file and its password, so a record with just one of them is reported.
  const unopenable = wallets.filter(
    (id) => !files.has(`/support/wallet_${id}`) || !secrets.has(`wallet_password_${id}`),
  );
  // Returns names instead of a count, so a failed expectation shows which key, path or wallet is
  // at fault. An empty list means that nothing was found.
  return [
    ...[...secrets.keys()].filter((key) => /^wallet_/.test(key) && !isOwned(key)),
    ...[...preferences.keys()].filter((key) => key.startsWith('profile.') && !isOwned(key)),
    ...[...databases].filter((path) => path.includes('profile_') && !isOwned(path)),
    ...[...files.keys()].filter((path) => !isOwned(path)),
    ...(secrets.has(unfinishedDecoysKey) ? [unfinishedDecoysKey] : []),
    ...unopenable.map((id) => `${id} can't be opened`),
    ...decoys.filter((id) => registryOf(id).all.length === 0).map((id) => `${id} is empty`),
  ];
}

async function readRealWallets() {
  return {
    records: registryOf(ProfileId.real).all.map(({ displayName }) => displayName),
    files: await Promise.all(
      realWallets.map((id) => sl.get(deviceToken).files.readText(`/support/wallet_${id}`)),
    ),
    opens: (await sl.get(profileVaultToken).resolve(pin))?.profileId,
  };
}

/**
 * Must match what `addRealWallets` writes, letter for letter: zano_1 is called 'My zano_1' and its
 * file holds 'keys of zano_1'.
 */
const untouched = {
  records: realWallets.map((id) => `My ${id}`),
  files: realWallets.map((id) => `keys of ${id}`),
  opens: ProfileId.real,
};

const lastDecoy = async () => (await duress().status()).decoys.at(-1)?.id ?? '';

// A row holds a name, the state before, the state after a full run, and the change. The change is
// a function, so it looks up the service of the phone that the current attempt started. Adding and
// removing a decoy begin and end in 'on', so there the state alone can't tell whether the change
// went through.
test.each<[string, DuressState, DuressState, () => Promise<void>]>([
  ['a set-up', 'none', 'on', () => enable(duress())],
  ['turning off', 'on', 'off', () => duress().turnOff()],
  ['turning on', 'off', 'on', () => duress().turnOn(duressPin, { turnOffBiometrics: true })],
  ['adding a decoy', 'on', 'on', () => duress().addDecoy(CoinType.solana)],
  ['removing a decoy', 'on', 'on', async () => duress().removeDecoy(await lastDecoy())],
  ['deleting the decoys', 'off', 'none', () => duress().deleteDecoys()],
])(
  '%s that breaks off anywhere touches no real wallet and leaves nothing behind',
  async (_, before, after, change) => {
    const kept = await phoneWith(before);
    for (const breaks of ['once', 'once, though written,', 'for good'] as const) {
      let isBroken = true;
      // Ends with one pass in which nothing breaks. If a change takes five writes, steps 1 to 5
      // fail and step 6 runs through, and that last pass has to meet the same checks.
      for (let step = 1; isBroken; step += 1) {
        const phone = await TestPhone.start(kept);
        // With step 3, 'for good' refuses write 3 and those after it, as when the app ends there.
        // The other two refuse write 3 alone, so a change can still undo its work with later
        // writes.
        phone.failsAt = (write) => (breaks === 'for good' ? write >= step : write === step);
        phone.failsLate = breaks === 'once, though written,';
        // Takes a rejection as an outcome, since a change may either refuse or get over a failed
        // write. Both are allowed as long as the checks below hold.
        const outcome = await change().then(
          () => 'done',
          () => 'refused',
        );
        // Read before the checks, as they use the service on the same phone and only the writes of
        // the change should count.
        isBroken = phone.writes >= step;
        const where = `${breaks} at write ${step}, ${outcome}`;
        // A change that reports success must have reached its new state, and one refused after a
        // single plain failure must be back in the old one. In the other refusals the running app
        // isn't judged, only the next start.
        if (breaks === 'once' || outcome === 'done') {
          expect((await duress().status()).state, where).toBe(outcome === 'done' ? after : before);
        }

        // Starts again from what was stored, without faults, and lets the clean-up after the start
        // finish before anything is checked.
        const next = await TestPhone.start(await phone.kept());
        await next.finishStart();
        const { state } = await duress().status();
        // Either end of the change will do, but nothing in between. The duress PIN has to agree
        // with it and open a profile only while the state is 'on'.
        expect([before, after], where).toContain(state);
        const opens = (await sl.get(profileVaultToken).resolve(duressPin))?.profileId;
        expect(opens !== undefined, where).toBe(state === 'on');
        expect(await readRealWallets(), where).toEqual(untouched);
        if (before === 'none') {
          expect(await sl.get(secureStorageToken).isBiometricEnabled('primary'), where).toBe(
            state === 'none',
          );
        }
        expect(await findFaults(await next.kept()), where).toEqual([]);
      }
    }
  },
  120_000,
);

test('where the app ends while the last real wallet is deleted, its decoys stay with it or go with it', async () => {
  await phoneWith('on');
  const whole = await TestPhone.start(await phoneWith('on'));
  // Looks both services up at each call, because every attempt below starts another phone.
  const deleteWallet = (id: string) => {
    const session = sl.get(walletSessionManagerToken);
    session.recordPinEntered(session.lockGeneration);
    return sl.get(deleteWalletToken).call(id);
  };
  // Leaves zano_1 as the only real wallet, so each attempt below deletes the last one.
  await deleteWallet('bitcoin_2');
  await deleteWallet('monero_3');
  const kept = await whole.kept();
  const outcomes = new Set<string>();
  let isBroken = true;
  for (let step = 1; isBroken; step += 1) {
    const phone = await TestPhone.start(kept);
    phone.failsAt = (write) => write >= step;
    // Awaited without a handler, so the deletion has to resolve even when its writes fail. A
    // rejection would end the test.
    await deleteWallet('zano_1');
    isBroken = phone.writes >= step;

    // The first start may still hope that a wallet without file and password comes back.
    const first = await TestPhone.start(await phone.kept());
    await first.finishStart();
    const next = await TestPhone.start(await first.kept());
    await next.finishStart();
    const { databases, files, preferences, secrets } = await next.kept();
    const hasReal = registryOf(ProfileId.real).all.length > 0;
    const decoys = (await duress().status()).decoys.length;
    const remains = [
      // Of a wallet whose passwords were being deleted, the name of its coin can stay.
      ...[...secrets.keys()].filter((key) => !/^pin_hash_s|^wallet_coin_zano_1$/.test(key)),
      ...[...preferences.keys()].filter((key) => key.startsWith('profile.')),
      ...[...databases].filter((path) => path.includes('profile_')),
      ...files.keys(),
    ];
    // Many steps end alike, and the set folds them together. An empty `remains` turns into an
    // empty text, so a complete deletion reads 'left: ' with nothing behind it.
    outcomes.add(hasReal ? `${decoys} decoys` : `left: ${remains}`);
  }
  // A set keeps the order of first insertion, so this also says that the earliest break keeps the
  // real wallet with both decoys. A single leftover key or file would add a third outcome.
  expect([...outcomes]).toEqual(['2 decoys', 'left: ']);
}, 60_000);
