/**
 * Holds one fixed label, typed by `as const` as its exact text.
 */
export const AssetMessages = {
  chooseAsset: 'Choose an asset',
} as const;
