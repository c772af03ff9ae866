import type { CoinType } from '../coins/coin_type';
import type { WalletRegistry } from '../registry/wallet_registry';
import type { Contact } from './contact';
import { contactTitle } from './contact_labels';

export interface KnownRecipient {
  /** Null for one of the user's own wallets. */
  readonly contact: Contact | null;
  readonly label: string;
}

interface Known {
  readonly wallets: Pick<WalletRegistry, 'forCoin'>;
  readonly contacts: { findByAddress(address: string, coin: CoinType): Contact | null };
}

/** Who is behind an address that somebody is about to pay. Null when the user has never named it. */
export function knownRecipient(
  destination: string,
  coin: CoinType | null,
  { wallets, contacts }: Known,
): KnownRecipient | null {
  const address = destination.trim();
  if (address === '' || coin === null) {
    return null;
  }
  const own = wallets.forCoin(coin).find(({ receiveAddress }) => receiveAddress === address);
  if (own) {
    return { contact: null, label: own.displayName };
  }
  const contact = contacts.findByAddress(address, coin);
  return contact && { contact, label: contactTitle(contact) };
}
