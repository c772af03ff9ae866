/*
 * Registers four services out of manifest order, makes three of them through the locator, and
 * checks that a reset reaches just those three, in manifest order.
 */
import { expect, test } from 'vitest';
import { ServiceLocator } from '#/toolkit/locator';
import { boundServiceToken, ProfileManifest } from './profile_manifest';

test('what is in use is reset, in the fixed order', async () => {
  const locator = new ServiceLocator();
  const order: string[] = [];
  for (const name of [
    'ContactsLocalDataSource',
    'ActiveWalletStore',
    'AppDatabase',
    'WalletRegistry',
  ] as const) {
    locator.registerLazySingleton(boundServiceToken(name), () => ({
      resetForProfile: async () => {
        order.push(name);
      },
    }));
    // `AppDatabase` is registered but never made, so `peek` yields nothing for it and `flatMap`
    // drops it.
    if (name !== 'AppDatabase') {
      locator.get(boundServiceToken(name));
    }
  }
  for (const service of ProfileManifest.resolveBound(locator)) {
    await service.resetForProfile();
  }
  expect(order).toEqual(['WalletRegistry', 'ActiveWalletStore', 'ContactsLocalDataSource']);
});
