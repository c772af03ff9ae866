import type { Contact } from './contact';

/** The order of the address book: by name, and then those without one. */
export function compareContacts(a: Contact, b: Contact): number {
  const [nameA, nameB] = [a, b].map(({ name }) => name.trim().toLowerCase()) as [string, string];
  if ((nameA === '') !== (nameB === '')) {
    return nameA === '' ? 1 : -1;
  }
  return compare(nameA, nameB) || compare(a.dedupeKey, b.dedupeKey);
}

function compare(a: string, b: string): number {
  return a === b ? 0 : a < b ? -1 : 1;
}
