/*
 * Holds the rules of three sections with one record for each wallet. Each check first makes sure
 * that the id is the fingerprint in `wallet`, and only then looks at the setting itself.
 */
import { SectionCodec } from './section_codec';

/** Names that the wallet owns. */
export const aliasesSection = new SectionCodec('aliases', {
  fields: ['wallet', 'aliases'],
  check(wallet) {
    wallet.requireWalletAsId();
    if (!isListOfTexts(wallet.data.aliases, (alias) => !alias.startsWith('@'))) {
      wallet.refuse('aliases must be a list of bare alias strings');
    }
  },
});

export const assetOrderSection = new SectionCodec('asset_order', {
  fields: ['wallet', 'order'],
  check(wallet) {
    wallet.requireWalletAsId();
    if (!isListOfTexts(wallet.data.order)) {
      wallet.refuse('order must be a list of asset ids');
    }
  },
});

export const sharedNotesConfigSection = new SectionCodec('shared_notes_config', {
  fields: ['wallet', 'enabled', 'author'],
  check(wallet) {
    wallet.requireWalletAsId();
    wallet.requireBool('enabled');
    // An author may be '', but the field can't be left out.
    wallet.requireString('author', { allowEmpty: true });
  },
});

/**
 * An empty list passes, because `every` holds for it.
 */
function isListOfTexts(value: unknown, isAllowed: (text: string) => boolean = () => true): boolean {
  return (
    Array.isArray(value) && value.every((text) => typeof text === 'string' && text !== '' && isAllowed(text))
  );
}
