/*
 * Drives the duress service through the service locator on a test phone, with `FiledWallet` in
 * place of the engine's wallets. Each test starts in the real profile with one wallet per coin,
 * eight in all, and that profile's PIN in slot 0. `enable` sets up decoys and `load` changes to
 * the profile that a PIN opens. Helpers such as `shown` and `names` are functions because they
 * have to read whichever profile is loaded at that moment.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { assetVisibilityServiceToken } from '#/core/assets/asset_visibility_service';
import { userTokenStoreToken } from '#/core/assets/user_token_store';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { RenameWalletParams, renameWalletToken } from '#/core/lifecycle/rename_wallet';
import { hashQuickly } from '#/core/lifecycle/testing/hash_quickly';
import { FiledWallet, newPhone, TestPhone } from '#/core/lifecycle/testing/test_phone';
import type { DaemonNode } from '#/core/nodes/daemon_node';
import { nodeReconnectorToken } from '#/core/nodes/node_reconnector';
import { nodeSelectionServiceToken } from '#/core/nodes/node_selection_service';
import { ProfileId } from '#/core/profile/profile_id';
import { profileIndexStoreToken } from '#/core/profile/profile_index_store';
import { preferencesToken, profilePreferencesToken } from '#/core/profile/profile_preferences';
import { profileVaultToken } from '#/core/profile/profile_vault';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { WalletRegistry, walletRegistryToken } from '#/core/registry/wallet_registry';
import { profileSwitcherToken } from '#/core/session/profile_switcher';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { sl } from '#/toolkit/locator';
import { DecoyRestoreSpec } from '../domain/decoy_restore_spec';
import { DuressException } from '../domain/duress_exception';
import { type DuressService, duressServiceToken } from '../domain/duress_service';

// Vitest lifts this call above the imports, so `FiledWallet` may be used only inside the inner
// function, which runs later.
vi.mock('#/core/lifecycle/builders/build_ffi_wallet', () => ({
  buildFfiWallet: async (location: never) => new FiledWallet(location),
  warmUpChain: async () => {},
}));

/**
 * One PIN for each level: the real profile, its decoys, and the decoys of those.
 */
const pin = '111111';
const duressPin = '222222';
const innerPin = '333333';

let duress: DuressService;

beforeEach(async () => {
  hashQuickly();
  await TestPhone.start(newPhone);
  await sl.get(profileVaultToken).writeSlot(0, pin);
  // The id is the coin's name and the date is its index, so tests can write `'zano'` or `'tron'`
  // and compare small dates.
  for (const [index, coin] of CoinType.values.entries()) {
    await sl
      .get(walletRegistryToken)
      .add({ id: coin.name, coin, displayName: `My ${coin.name}`, createdAt: index });
  }
  // Taken from the locator anew for each test, as the one before has reset it.
  duress = sl.get(duressServiceToken);
});
afterEach(() => {
  sl.reset();
  vi.restoreAllMocks();
});

/**
 * Holds coin names, which are the wallet ids here too, so it chooses every wallet.
 */
const all = new Set(CoinType.values.map(({ name }) => name));
const enable = (changes: Partial<Parameters<DuressService['enable']>[0]> = {}) =>
  duress.enable({ pin: duressPin, turnOffBiometrics: false, walletIds: all, ...changes });
const load = async (pin: string) => {
  const match = await sl.get(profileVaultToken).resolve(pin);
  await sl.get(profileSwitcherToken).activate(match?.profileId ?? '');
};
const state = async () => (await duress.status()).state;

test('every chosen wallet gets a decoy of its coin, name and date, which the duress PIN opens', async () => {
  const preferences = sl.get(preferencesToken);
  // This setting and the active wallet are written before the set-up, so that the checks after
  // `load` can show that the decoy profile took them over.
  await preferences.setBool('hide_dust_tron', false);
  await sl.get(activeWalletStoreToken).write('tron');
  const progress: number[] = [];
  await duress.enable({ pin: duressPin, turnOffBiometrics: false, walletIds: all }, (n) => progress.push(n));
  expect(progress).toEqual([1, 2, 3, 4, 5, 6, 7, 8]);
  expect(await duress.status()).toMatchObject({ state: 'on', decoys: { length: 8 } });

  const shown = () => sl.get(walletRegistryToken).all.map(({ coin, displayName }) => [coin, displayName]);
  // Read before the switch, since `shown` would list the decoys afterwards.
  const real = shown();
  await load(duressPin);
  expect(shown()).toEqual(real);
  expect(sl.get(activeWalletStoreToken).currentCoin).toBe(CoinType.tron);
  expect(preferences.getBool('hide_dust_tron')).toBe(false);
  // Coin and name are equal but the id isn't: a decoy is a wallet of its own and not a view of the
  // real one.
  expect(sl.get(walletRegistryToken).all.map(({ id }) => id)).not.toContain('tron');
});

test('a decoy shows the tokens of a new phone: those of the owner would tell what he has', async () => {
  const [tokens, visibility] = [sl.get(userTokenStoreToken), sl.get(assetVisibilityServiceToken)];
  const { usdcOnEthereum, usdtOnTron } = VerifiedAssets;
  // A token with an id and contract of its own, which a new phone doesn't list, so it would show
  // up if the owner's tokens were copied.
  const rare = usdcOnEthereum.copyWith({ id: 'ethereum:0x1', ticker: 'RARE', contract: '0x1' });
  const shown = () => ({
    added: tokens.allNetworks.map(({ id }) => id),
    enabled: visibility.enabled,
    hidden: visibility.disabled,
  });
  // Taken before the owner changes anything; this is what the decoy profile has to show later.
  const ofNewPhone = shown();
  await tokens.add(rare);
  await visibility.reconcileWithBalances([rare.id, usdcOnEthereum.id]);
  await visibility.setEnabled(usdtOnTron.id, false);
  const ofOwner = shown();
  await enable();

  await load(duressPin);
  expect(shown()).toEqual(ofNewPhone);
  // Going back checks the other direction: the set-up and the decoy profile have left the owner's
  // choices alone.
  await load(pin);
  expect(shown()).toEqual(ofOwner);
});

test('a node that is chosen behind the duress PIN is never asked about real wallets', async () => {
  const nodes = sl.get(nodeSelectionServiceToken);
  const coin = CoinType.ethereum;
  const choose = async (address: string) => {
    const node = (await nodes.addCustomNode(coin, address)) as DaemonNode;
    await nodes.selectNode(node);
    return node;
  };
  // The active node comes first, then the custom ones. `[own, own]` therefore means that `own` is
  // active and is the only custom node.
  const chosen = () => [nodes.activeNode(coin), ...nodes.customNodes(coin)];
  const own = await choose('https://own.test:8545');
  await enable();

  await load(duressPin);
  expect(chosen()).toEqual([own, own]);
  // Removed behind the duress PIN only; the real profile must still have it when it is loaded
  // again below.
  await nodes.removeCustomNode(coin, own);
  const robbers = await choose('https://robber.test:8545');
  // Holds the reconnection open, so that a choice begun in the decoy profile ends only after the
  // real one has been loaded.
  const moving = Promise.withResolvers<boolean>();
  vi.spyOn(sl.get(nodeReconnectorToken), 'reconnect').mockReturnValueOnce(moving.promise);
  // Not awaited here, as it can't end before `moving` is resolved.
  const lateChoice = nodes.selectNode(robbers);
  await load(pin);
  moving.resolve(true);
  await lateChoice;
  expect(chosen()).toEqual([own, own]);
  await load(duressPin);
  // The late choice was kept for the profile in which it was begun.
  expect(chosen()).toEqual([robbers, robbers]);
});

test.each([
  ['@alice7', false],
  // The next start counts what came from an alias as the user's own.
  ['@alice7', true],
  ['Alice7', true],
])(
  '%s leads from a decoy to its wallet, so with decoys none is called so (named by the user: %s)',
  async (alias, nameSetByUser) => {
    const registry = sl.get(walletRegistryToken);
    const names = () => registry.forCoin(CoinType.zano).map(({ displayName }) => displayName);
    await sl.get(preferencesToken).setString('owned_alias_zano', 'bob777,alice7');
    // The set-up has already added `zano`, so this replaces its entry: `names` finds two zano
    // wallets afterwards, not three.
    await registry.add({ id: 'zano', coin: CoinType.zano, displayName: alias, nameSetByUser, createdAt: 0 });
    await registry.add({ id: 'zano_2', coin: CoinType.zano, displayName: 'Zano Wallet', createdAt: 0 });
    await enable({ walletIds: new Set(['zano']) });
    await registry.applyAliasName('zano', 'alice7');
    // The alias name gives way to a neutral one. `zano_2` already has 'Zano Wallet', so the next
    // name is 'Zano 2'.
    expect(names()).toEqual(['Zano 2', 'Zano Wallet']);
    expect((await duress.status()).decoys).toMatchObject([{ displayName: 'Zano 2' }]);

    // Has to come before `deleteDecoys`, which refuses while the duress PIN still opens the
    // decoys.
    await duress.turnOff();
    await duress.deleteDecoys();
    // The same call as above, which takes effect now that there are no decoys.
    await registry.applyAliasName('zano', 'alice7');
    expect(names()).toEqual(['@alice7', 'Zano Wallet']);
  },
);

test('an owner who is back before the set-up has ended gets it, and reads how it ended', async () => {
  const opening = Promise.withResolvers<void>();
  // Keeps the session busy, so the set-up has to wait in `changesSettled` before it can make
  // wallets.
  void sl.get(walletSessionManagerToken).changeSession(() => opening.promise);
  const change = enable();
  // Asked while the set-up is still waiting. Without the wait in `status` it would read 'none', as
  // the profile isn't in the index yet.
  const read = state();
  setTimeout(opening.resolve, 20);
  expect(await read).toBe('on');
  await change;
});

test('a decoy is called after an alias that is claimed there, unless it has decoys too', async () => {
  await sl.get(walletRegistryToken).resetName('zano');
  await enable({ walletIds: new Set(['zano', 'tron']) });
  await load(duressPin);
  const registry = sl.get(walletRegistryToken);
  const [decoy] = registry.forCoin(CoinType.zano);
  const id = decoy?.id ?? '';
  const name = () => registry.byId(id)?.displayName;
  await sl.get(preferencesToken).setString(`owned_alias_${id}`, 'robber7');
  await registry.applyAliasName(id, 'robber7');
  expect(name()).toBe('@robber7');

  await load(pin);
  // Renaming a real wallet also hides alias names, which must not reach the alias of a decoy while
  // that decoy profile has no decoys.
  await sl.get(renameWalletToken).call(new RenameWalletParams({ walletId: 'tron', displayName: 'Rent' }));
  await load(duressPin);
  expect(name()).toBe('@robber7');
  // Now the decoy profile has decoys itself, so the alias gives way here as it does in the real
  // profile.
  await enable({ pin: innerPin, walletIds: new Set([id]) });
  expect(name()).toBe('Zano Wallet');
});

test('a wallet without a decoy is told of until there is one of its name', async () => {
  await enable({ walletIds: new Set(['zano', 'bitcoin']) });
  // Narrowed to zano, because the six coins that were not chosen have no decoy either and would
  // fill the list.
  const unhidden = async () =>
    (await duress.status()).unhidden.filter(({ coin }) => coin === CoinType.zano).map(({ id }) => id);
  expect(await unhidden()).toEqual([]);
  await sl.get(walletRegistryToken).add({
    id: 'zano_2',
    coin: CoinType.zano,
    displayName: 'Rent',
    nameSetByUser: true,
    createdAt: 9,
  });
  expect(await unhidden()).toEqual(['zano_2']);
  await duress.addDecoy(CoinType.zano);
  expect(await unhidden()).toEqual([]);
  await duress.addDecoy(CoinType.zano);
  const { decoys } = await duress.status();
  // The first addition takes 'Rent' and the date 9 from `zano_2`. The second finds no zano wallet
  // without a decoy, so it gets the suggested 'Zano 2'.
  expect(decoys.map(({ displayName }) => displayName)).toEqual(['My zano', 'My bitcoin', 'Rent', 'Zano 2']);
  expect(decoys[2]?.createdAt).toBe(9); // By which it is known as that wallet's when a backup brings both back.
});

test('a decoy that comes later takes the place of its wallet, and one whose wallet has gone is told of', async () => {
  await enable({ walletIds: new Set(['bitcoin', 'tron']) });
  await duress.addDecoy(CoinType.zano);
  await sl.get(walletRegistryToken).remove('tron');
  await duress.addDecoy(CoinType.solana);
  const { decoys, leftOver } = await duress.status();
  const lists = [decoys, leftOver].map((list) => list.map(({ displayName }) => displayName));
  // The decoys follow the order of the real wallets, so zano comes before bitcoin although it was
  // added later. 'My tron' has lost its wallet, so it goes to the end and is the only one left
  // over.
  expect(lists).toEqual([['My zano', 'My bitcoin', 'My solana', 'My tron'], ['My tron']]);
});

test('a decoy is called as its wallet is, also when that gets another name', async () => {
  await enable({ walletIds: new Set(['zano', 'tron']) });
  const decoys = async () => (await duress.status()).decoys.map(({ displayName }) => displayName);
  // Monero has no decoy, so its new name must not turn up among the decoys.
  for (const [walletId, displayName] of [
    ['monero', 'Journey'],
    ['tron', 'Savings'],
    ['zano', 'Rent'],
  ] as const) {
    await sl.get(renameWalletToken).call(new RenameWalletParams({ walletId, displayName }));
  }
  expect(await decoys()).toEqual(['Rent', 'Savings']);
  await sl.get(preferencesToken).setString('owned_alias_zano', 'alice7');
  // The new name is an alias that this wallet owns. With decoys about it isn't taken, and the
  // wallet and its decoy both become 'Zano Wallet'.
  await sl.get(renameWalletToken).call(new RenameWalletParams({ walletId: 'zano', displayName: 'alice7' }));
  expect([sl.get(walletRegistryToken).byId('zano')?.displayName, ...(await decoys())]).toEqual([
    'Zano Wallet',
    'Zano Wallet',
    'Savings',
  ]);
});

test('a decoy can have decoys, which can have none', async () => {
  await enable();
  await load(duressPin);
  // Reads the loaded profile at each call: first it gives the decoys, and after `load(innerPin)`
  // the decoys of those.
  const ids = () => new Set(duress.mirrorable().map(({ id }) => id));
  await enable({ pin: innerPin, walletIds: ids() });
  await load(innerPin);
  expect(await duress.status()).toMatchObject({ state: 'none' });
  // The choice isn't empty, so the refusal comes from the depth of this profile and from both
  // duress slots being held.
  await expect(enable({ walletIds: ids() })).rejects.toThrow(DuressException);

  await load(pin);
  await duress.turnOff();
  // Turning off the outer decoys also frees the slot of the inner ones, so their PIN opens
  // nothing.
  expect([await state(), await sl.get(profileVaultToken).resolve(innerPin)]).toEqual(['off', null]);
  await duress.deleteDecoys();
  // The real wallets were only added to the registry, without a stored password, so an entry found
  // here would be a decoy's.
  expect((await sl.get(secureStorageToken).storedWallets()).withPassword.size).toBe(0);
});

// In rows with several steps the last one has to be refused; those before it succeed and bring
// about the state that the title names.
test.each<[string, () => Promise<unknown>]>([
  ['no wallet is chosen', () => enable({ walletIds: new Set() })],
  ['there is a duress mode', async () => [await enable(), await enable({ pin: innerPin })]],
  ['it is on', async () => [await enable(), await duress.turnOn(innerPin, { turnOffBiometrics: false })]],
  ['there is none to turn on', () => duress.turnOn(duressPin, { turnOffBiometrics: false })],
  ['there is no duress PIN', () => duress.changeDuressPin(duressPin)],
  ['there are no decoys to add to', () => duress.addDecoy(CoinType.zano)],
  ['the duress PIN opens what is to be deleted', async () => [await enable(), await duress.deleteDecoys()]],
  [
    'it is the last decoy',
    async () => {
      // With a single decoy, removing it would leave an empty profile.
      await enable({ walletIds: new Set(['zano']) });
      await duress.removeDecoy((await duress.status()).decoys[0]?.id ?? '');
    },
  ],
  ['it is no decoy', async () => [await enable(), await duress.removeDecoy('zano')]],
  ['it is no decoy, and has a phrase', async () => [await enable(), await duress.decoyKeyMaterial('zano')]],
])('refused, because %s', async (_, change) => {
  await expect(change()).rejects.toThrow(new DuressException());
  // Whatever was refused, the eight real wallets are still listed.
  expect(sl.get(walletRegistryToken).all).toHaveLength(8);
});

test('what was asked in one profile is not done in another', async () => {
  await enable();
  // Neither call is awaited, so `turnOff` queues behind `addDecoy`. The first has passed its
  // profile check before the switch and completes; the second gets its turn after it and is
  // refused.
  const adding = duress.addDecoy(CoinType.zano);
  const deleting = duress.turnOff();
  await sl.get(walletSessionManagerToken).changesSettled();
  await load(duressPin);
  await Promise.all([adding, expect(deleting).rejects.toThrow(DuressException)]);
  // The profile was loaded while its new wallet was made, and neither list takes back what the other one has written.
  const loaded = sl.get(walletRegistryToken);
  await loaded.rename(loaded.all[0]?.id ?? '', 'Savings');
  // A new registry reads what was stored and not what is held in memory. It finds nine, the eight
  // decoys and the added one, so the rename didn't overwrite the addition.
  expect(new WalletRegistry(sl.get(profilePreferencesToken)).all).toHaveLength(9);
});

// The last column gives the real profile and then the decoy profile. Both end alike, since a
// difference between them could be seen on the lock screen.
test.each([
  [true, false, [true, true]],
  [true, true, [false, false]],
  [false, false, [false, false]],
])('biometrics on: %s, to be turned off: %s', async (wereOn, turnOffBiometrics, after) => {
  const storage = sl.get(secureStorageToken);
  await storage.setBiometricEnabled('primary', wereOn);
  await enable({ turnOffBiometrics });
  // The decoy profile is the only descendant here, and its id is also its key for the biometrics
  // setting.
  const [decoy = ''] = (await sl.get(profileIndexStoreToken).read()).descendantsOf(ProfileId.real);
  expect(await Promise.all(['primary', decoy].map((id) => storage.isBiometricEnabled(id)))).toEqual(after);
});

test('the duress PIN is free for itself, the other ones are taken', async () => {
  await enable();
  const isFree = [];
  // The first is held by the decoys themselves, the second by the real profile, and the third by
  // nobody.
  for (const candidate of [duressPin, pin, innerPin]) {
    isFree.push(await duress.pinIsFree(candidate));
  }
  expect(isFree).toEqual([true, false, true]);
  expect([await duress.verifyOwnPin(pin), await duress.verifyOwnPin(duressPin)]).toEqual([true, false]);
  await duress.changeDuressPin(innerPin);
  // The new PIN was written over the same slot, so the old one opens nothing any more.
  expect(await sl.get(profileVaultToken).resolve(duressPin)).toBeNull();
  await load(innerPin);
});

test('the last real wallet takes its decoys along, and is told so', async () => {
  await enable();
  // With eight real wallets none of them is the last, so there is nothing to warn of.
  expect(await duress.decoysLostWithLastWallet()).toBe(0);
  for (const { id } of sl.get(walletRegistryToken).all.slice(1)) {
    await sl.get(walletRegistryToken).remove(id);
  }
  expect(await duress.decoysLostWithLastWallet()).toBe(8);
  await load(duressPin);
  // Behind the duress PIN the answer is 0 and doesn't depend on what the real profile has.
  expect(await duress.decoysLostWithLastWallet()).toBe(0);
});

/**
 * Fits the mocked address of its coin by default, so a spec is restored unless a test changes
 * `expectedAddress`.
 */
const backedUp = (coin: CoinType, changes: Partial<DecoyRestoreSpec> = {}) =>
  new DecoyRestoreSpec({
    coin,
    seed: 'the phrase',
    passphrase: '',
    displayName: 'Savings',
    nameSetByUser: true,
    createdAt: 5,
    expectedAddress: `address of ${coin.name}`,
    restoreHeight: 7,
    derivation: null,
    fingerprint: coin.name,
    ...changes,
  });

test('decoys of a backup come back once, each as the wallet that the backup names', async () => {
  const address = vi.spyOn(FiledWallet.prototype, 'getAddress');
  // A `function` and not an arrow, because it needs the wallet as `this`.
  address.mockImplementation(async function (this: FiledWallet) {
    return `address of ${this.coin.name}`;
  });
  const specs = [
    backedUp(CoinType.monero, { passphrase: 'x' }),
    backedUp(CoinType.tron, { expectedAddress: 'another' }),
  ];
  // Tron's address is 'address of tron' and not 'another', so only monero comes back.
  expect(await duress.restoreDecoys(specs)).toMatchObject([{ spec: specs[0] }]);
  expect(await duress.status()).toMatchObject({
    state: 'off',
    decoys: [{ displayName: 'Savings', createdAt: 5, restorePending: true, hasPassphrase: true }],
  });
  expect((await sl.get(secureStorageToken).storedWallets()).withFilePath.size).toBe(1);
  // Monero is there already, and tron fails as it did before.
  expect(await duress.restoreDecoys(specs)).toEqual([]);

  // The lock screen shows the names that the real ones have now.
  const zanos = await duress.restoreDecoys([0, 3].map((createdAt) => backedUp(CoinType.zano, { createdAt })));
  // The date 0 is that of the real zano wallet, so that decoy takes its present name. No zano
  // wallet has the date 3, so the other keeps the name from the backup.
  expect(zanos.map(({ spec }) => spec.displayName)).toEqual(['My zano', 'Savings']);

  await duress.turnOn(duressPin, { turnOffBiometrics: false });
  await load(duressPin);
  // Behind the duress PIN a restore gives an empty list and makes no decoy profile, which the
  // state 'none' confirms.
  expect(await duress.restoreDecoys(specs)).toEqual([]);
  expect(await state()).toBe('none');
});
