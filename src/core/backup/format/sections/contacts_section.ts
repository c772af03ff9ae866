/*
 * The section of contacts, whose check ties fields together beyond their types.
 */
import { SectionCodec } from './section_codec';

export const contactsSection = new SectionCodec('contacts', {
  fields: ['name', 'address', 'alias', 'coin', 'createdAtMs', 'updatedAtMs'],
  check(contact) {
    contact.requireString('name', { allowEmpty: true });
    const address = contact.requireString('address', { allowEmpty: true });
    const alias = contact.requireString('alias', { allowEmpty: true });
    // Either may be empty by itself, but a contact with neither leads nowhere.
    if (address === '' && alias === '') {
      contact.refuse('address or alias required');
    }
    if (alias.startsWith('@')) {
      contact.refuse('alias must not carry a leading @');
    }
    contact.requireString('coin');
    contact.requireInt('createdAtMs');
    contact.requireInt('updatedAtMs');
  },
});
