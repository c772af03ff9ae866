import { BrowserBookmark } from '#/core/browser/browser_bookmark';

/** With the longest texts that a page can give it. */
export const ownBookmark = new BrowserBookmark({
  id: 'own',
  name: 'A market for everything that nobody else sells',
  url: 'https://market.for-everything-that-nobody-else-sells.example.com/',
  description: `${'Buy and sell what you like, wherever you are, and pay with what you have. '.repeat(2)}…`,
  iconAsset: null,
  iconUrl: null,
  curated: false,
  createdAt: 1,
});
