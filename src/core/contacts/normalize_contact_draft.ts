import { chainCapabilities } from '#/config/chain_capabilities';
import { ContactsMessages } from '#/l10n/contacts_messages';
import { isResolvableAlias, normalizeAlias } from '../address/alias_format';
import { canonicalBitcoinCashAddress } from '../address/codecs/canonical_bitcoin_cash_address';
import { CoinType } from '../coins/coin_type';
import { ValidationException } from '../error/exceptions';
import type { Contact } from './contact';
import { isContactAddress } from './is_contact_address';

/** What the user says about a contact. */
export type ContactDraft = Pick<Contact, 'name' | 'address' | 'alias' | 'coin'>;

export const longestContactName = 80;

/** The draft in the form in which it is stored. Throws a `ValidationException` for one that can't be. */
export function normalizeContactDraft(draft: ContactDraft): ContactDraft {
  const { coin } = draft;
  const typed = draft.address.trim();
  const address = coin === CoinType.bitcoinCash ? (canonicalBitcoinCashAddress(typed) ?? typed) : typed;
  const alias = normalizeAlias(draft.alias);
  if (alias !== '' && !isResolvableAlias(alias)) {
    throw new ValidationException(ContactsMessages.invalidAlias, 'alias');
  }
  if (alias !== '' && !chainCapabilities[coin.name].aliases) {
    throw new ValidationException(ContactsMessages.aliasesAreZanoOnly(coin.displayName), 'alias');
  }
  if (address === '' && alias === '') {
    throw new ValidationException(ContactsMessages.addressOrAliasNeeded, 'contact');
  }
  if (address !== '' && !isContactAddress(address, coin)) {
    throw new ValidationException(ContactsMessages.invalidAddress(coin.displayName), 'address');
  }
  return { name: draft.name.trim().slice(0, longestContactName), address, alias, coin };
}

/** Why a contact from elsewhere can't be in the address book as it is. Null: it can, as if the user had typed it. */
export function contactRefusal(contact: ContactDraft): string | null {
  try {
    const { address } = normalizeContactDraft(contact);
    const isStoredForm = address === contact.address && contact.name.length <= longestContactName;
    return isStoredForm ? null : 'not as contacts are stored';
  } catch (error) {
    if (error instanceof ValidationException) {
      return `invalid ${error.field}`;
    }
    throw error;
  }
}
