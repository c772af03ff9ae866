/*
 * Sections for what the user knows about single payments, with records that belong to one wallet
 * and one transaction.
 */
import { SectionCodec } from './section_codec';

/** The user's notes on payments. */
export const txNotesSection = new SectionCodec('tx_notes', {
  fields: ['wallet', 'txId', 'text', 'updatedAtMs'],
  check(note) {
    const wallet = note.requireFingerprint();
    const txId = note.requireString('txId');
    note.requireString('text', { allowEmpty: true });
    note.requireInt('updatedAtMs');
    // `withoutWallets` finds a wallet's records by their ids and doesn't look into the data, so
    // the id has to agree with the `wallet` field.
    note.requireScopedId(wallet, txId);
  },
});

/** To whom payments went, where the chain doesn't tell. */
export const sentRecipientsSection = new SectionCodec('sent_recipients', {
  fields: ['wallet', 'txId', 'address', 'alias'],
  check(recipient) {
    const wallet = recipient.requireFingerprint();
    const txId = recipient.requireString('txId');
    recipient.requireString('address');
    recipient.requireString('alias', { allowEmpty: true });
    recipient.requireScopedId(wallet, txId);
  },
});
