/** ZANO itself. A Zano balance or transfer with an empty asset id means it too. */
export const zanoAssetId = 'd6329b5b1f7c0805b5c345f4957554002a2f557845f64d7645dae0e051a6498a';
