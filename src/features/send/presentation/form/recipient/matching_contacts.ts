import type { Contact } from '#/core/contacts/contact';

/** The contacts that somebody may mean who typed this much of a recipient, the one changed last at the top. */
export function matchingContacts(contacts: readonly Contact[], typed: string): readonly Contact[] {
  const query = typed.trim().toLowerCase();
  const matches = ({ address, alias, name }: Contact) =>
    query.startsWith('@')
      ? alias !== '' && alias.toLowerCase().includes(query.slice(1))
      : [name, alias, address].some((text) => text.toLowerCase().includes(query));
  return contacts.filter(matches).sort((a, b) => b.updatedAt - a.updatedAt);
}

/** Who is behind a recipient as it is written: an address, or an alias after "@". */
export function contactBehind(contacts: readonly Contact[], recipient: string): Contact | null {
  const isSame = recipient.startsWith('@')
    ? ({ alias }: Contact) => alias !== '' && `@${alias}` === recipient
    : ({ address }: Contact) => address === recipient;
  return contacts.find(isSame) ?? null;
}
