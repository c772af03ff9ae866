export const ManageAssetsMessages = {
  title: 'Manage assets',
  addToken: 'Add token',
  searchHint: 'Search assets',
  notLoaded: "Couldn't load assets",
  nothingFound: 'No assets found',
} as const;
