import type { CoinType } from '#/core/coins/coin_type';
import { type KnownRecipient, knownRecipient } from '#/core/contacts/known_recipient';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { sl } from '#/toolkit/locator';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { contactsCubitToken } from './contacts_cubit';

/** Who has an address, also when the user names them only now. Without a coin nobody has. */
export function useKnownRecipient(address: string, coin: CoinType | null): KnownRecipient | null {
  const contacts = sl.get(contactsCubitToken);
  useBlocState(contacts, (state) => state.contacts);
  return knownRecipient(address, coin, { wallets: sl.get(walletRegistryToken), contacts });
}
