/*
 * Breaks a detached restore at one write after another and checks that the wallet is either wholly
 * there or not listed at all. Each run starts a test phone from the same kept stores, sets how its
 * writes fail, restores, then starts a second phone from what was left. The list of wallets has to
 * match the outcome both before and after that second start, which must also find no faults.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../../coins/coin_type';
import { walletRegistryToken } from '../../registry/wallet_registry';
import { secureStorageToken } from '../../storage/secure_storage';
import { storageLossesToken } from '../../storage/storage_losses';
import { phraseFileEnds } from '../../wallet_files/phrase_file';
import { engineLeaseToken } from '../lend/engine_lease';
import { hashQuickly } from '../testing/hash_quickly';
import { FiledWallet, type KeptStores, newPhone, TestPhone } from '../testing/test_phone';
import { createWalletToken } from './create_wallet';
import { CreateWalletParams } from './create_wallet_params';
import { DetachedRestoreDone, detachedWalletRestorerToken } from './detached_wallet_restorer';
import { newWalletIdentity } from './new_wallet_identity';

// Wallets kept in the phone's files take the place of the native engine.
vi.mock('#/core/lifecycle/builders/build_ffi_wallet', () => ({
  buildFfiWallet: async (location: never) => new FiledWallet(location),
  warmUpChain: async () => {},
}));

const walletId = 'monero_5';
/**
 * The fake wallet's address follows from its file path, so this is the one a matching backup
 * expects.
 */
const ownAddress = `address of /support/wallet_${walletId}`;

let usedPhone: KeptStores;

// Prepares the phone for the case of a further wallet: it has a PIN and the Zano wallet made at
// time 1.
beforeAll(async () => {
  hashQuickly();
  const phone = await TestPhone.start(newPhone);
  const identity = newWalletIdentity(CoinType.zano, sl.get(walletRegistryToken), { now: () => 1 });
  await sl.get(createWalletToken).call(new CreateWalletParams({ ...identity, pin: '111111' }));
  usedPhone = await phone.kept();
});
// Needed before each test again, because `restoreAllMocks` takes the quick hashing away after each
// one.
beforeEach(hashQuickly);
afterEach(() => {
  sl.reset();
  vi.restoreAllMocks();
});

const restore = (expectedAddress: string) =>
  sl.get(engineLeaseToken).withEngineReleased(() =>
    sl.get(detachedWalletRestorerToken).restoreDetached({
      coin: CoinType.monero,
      walletId,
      seedPhrase: 'secret words',
      passphrase: '',
      displayName: 'Savings',
      nameSetByUser: true,
      createdAt: 5,
      expectedAddress,
      restoreHeight: null,
      derivation: {},
      pin: '111111',
    }),
  );

const listed = () => sl.get(walletRegistryToken).all.map(({ id }) => id);

/** Without the places of the duress PINs, which are filled with the first PIN and stay so. */
const tracesIn = ({ files, secrets }: KeptStores) =>
  [...files.keys(), ...secrets.keys()].filter((name) => !name.startsWith('pin_hash_s'));

/** What a start tells or leaves that is wrong. */
async function findFaults({ files, secrets }: KeptStores): Promise<unknown[]> {
  const { withPassword } = await sl.get(secureStorageToken).storedWallets();
  // Whole means that both the password and the first phrase file are there.
  const isWhole = (id: string) =>
    withPassword.has(id) && files.has(`/support/wallet_${id}${phraseFileEnds(id)[0]}`);
  // Looks for listed wallets that are not whole, passwords of unlisted wallets, a PIN without
  // wallets or wallets without a PIN, and a reported storage loss. `>` binds before `===`, so the
  // PIN's presence is compared with "there are wallets".
  return [
    ...listed().filter((id) => !isWhole(id)),
    ...[...withPassword].filter((id) => !listed().includes(id)),
    ...(secrets.has('pin_hash_primary') === listed().length > 0 ? [] : ['PIN']),
    ...[sl.get(storageLossesToken).first].filter((loss) => loss !== null),
  ];
}

type Fails = TestPhone['failsAt'];

/**
 * Some kinds share the same condition. They differ in `failsLate`, which the test sets by the name
 * of the kind.
 */
const breaks: Record<string, (step: number) => Fails> = {
  once: (step) => (write) => write === step,
  'once, though written,': (step) => (write) => write === step,
  'on a full disk': (step) => {
    let isFull = true;
    return (write, operation) => {
      // The first delete makes room for good. With step 3, writes from the third on fail until
      // something is deleted; that delete and whatever follows succeed.
      isFull &&= !operation.startsWith('delete');
      return isFull && write >= step;
    };
  },
  'for good': (step) => (write) => write >= step,
  'on a disk that stays full': (step) => (write, operation) =>
    !operation.startsWith('delete') && write >= step,
  'for good, but for the secrets,': (step) => (write) => write >= step,
};

test.each<[string, string, () => KeptStores]>([
  ['the first wallet', ownAddress, () => newPhone],
  ['a further wallet', ownAddress, () => usedPhone],
  ["another wallet's phrase", 'another', () => newPhone],
])('%s of a backup is there or not, wherever its restore breaks off', async (_, expectedAddress, before) => {
  // Kept after one start, so that what a start itself writes is not taken for a trace of the
  // restore.
  const stored = await (await TestPhone.start(before())).kept();
  for (const [kind, failsFrom] of Object.entries(breaks)) {
    let isBroken = true;
    for (let step = 1; isBroken; step += 1) {
      const phone = await TestPhone.start(stored);
      const listedBefore = listed();
      phone.failsAt = failsFrom(step);
      phone.failsLate = /though written|secrets/.test(kind);
      const isDone = (await restore(expectedAddress)) instanceof DetachedRestoreDone;
      // Ends the loop once a run had fewer writes than `step`, so nothing broke. If a restore
      // takes 7 writes, step 8 is the last run.
      isBroken = phone.writes >= step;
      const where = `${kind} at write ${step}, ${isDone ? 'done' : 'failed'}`;
      const expected = isDone ? [...listedBefore, walletId] : listedBefore;
      expect(listed(), where).toEqual(expected);
      const kept = await phone.kept();
      // Here deleting works and frees the disk, so the clean-up can be held to leaving no trace at
      // once. The other kinds are judged after the next start.
      if (!isDone && kind === 'on a full disk') {
        expect(tracesIn(kept), where).toEqual(tracesIn(stored));
      }

      const next = await TestPhone.start(kept);
      expect(listed(), where).toEqual(expected);
      expect(await findFaults(await next.kept()), where).toEqual([]);
    }
  }
});
