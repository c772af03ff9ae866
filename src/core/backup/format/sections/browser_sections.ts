import { SectionCodec } from './section_codec';

/** What the user has changed in the browser of one chain. */
const sectionsOf = (chain: string) => ({
  bookmarks: new SectionCodec(`bookmarks${chain}`, {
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
  hiddenDapps: new SectionCodec(`hidden_dapps${chain}`, { fields: [], check: () => {} }),
});

/** The browser keeps its pages apart for each chain; the first had no name of its own. */
export const browserSectionsByChain = {
  zano: sectionsOf(''),
  ethereum: sectionsOf('_ethereum'),
  tron: sectionsOf('_tron'),
  solana: sectionsOf('_solana'),
} as const;

/** Bookmarks and hidden suggestions, browser by browser. */
export const browserSections: readonly SectionCodec[] = Object.values(browserSectionsByChain).flatMap(
  ({ bookmarks, hiddenDapps }) => [bookmarks, hiddenDapps],
);
