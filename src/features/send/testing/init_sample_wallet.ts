import { CoinType } from '#/core/coins/coin_type';
import type { Contact } from '#/core/contacts/contact';
import { ok } from '#/core/error/result';
import { WalletRegistry, walletRegistryToken } from '#/core/registry/wallet_registry';
import { WalletSessionManager, walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { ContactsCubit, contactsCubitToken } from '#/features/contacts/presentation/contacts_cubit';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { sl } from '#/toolkit/locator';

/** Where no app has started: an open wallet with this name, and an address book with these contacts. */
export function initSampleWallet(displayName: string, contacts: readonly Contact[] = []): void {
  if (sl.isRegistered(walletSessionManagerToken)) {
    return;
  }
  const id = 'wallet';
  const registry = new WalletRegistry(new FakePreferences());
  void registry.add({ id, displayName, coin: CoinType.zano, createdAt: 0 });
  sl.registerSingleton(walletRegistryToken, registry);

  const sessions = new WalletSessionManager();
  sessions.begin(id, FakeLifecycleWallet.opened(CoinType.zano));
  sl.registerSingleton(walletSessionManagerToken, sessions);

  const unused = { call: async () => Promise.reject(new Error('This address book is a sample')) };
  const book = new ContactsCubit({
    listContacts: { call: async () => ok(contacts) },
    addContact: unused,
    updateContact: unused,
    removeContact: unused,
  });
  void book.load();
  sl.registerSingleton(contactsCubitToken, book);
}
