import { SectionCodec } from './section_codec';

/** The browser keeps its pages apart for each chain; the first had no name of its own. */
const browsers = ['', '_ethereum', '_tron', '_solana'];

/** Bookmarks and hidden suggestions, browser by browser. */
export const browserSections: readonly SectionCodec[] = browsers.flatMap((browser) => [
  new SectionCodec(`bookmarks${browser}`, {
    fields: ['name', 'url', 'description', 'iconAsset', 'curated', 'createdAtMs'],
    check(bookmark) {
      bookmark.requireString('name');
      bookmark.requireString('url');
      bookmark.requireString('description', { allowEmpty: true });
      bookmark.optionalString('iconAsset');
      bookmark.requireBool('curated');
      bookmark.requireInt('createdAtMs');
    },
  }),
  // The id alone says which suggestion is hidden.
  new SectionCodec(`hidden_dapps${browser}`, { fields: [], check: () => {} }),
]);
