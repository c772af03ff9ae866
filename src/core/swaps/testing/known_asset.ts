import { expect } from 'vitest';
import { CuratedSwapAssets } from '../curated_swap_assets';

/** "USDT:TRX" */
export const knownAsset = (key: string) => CuratedSwapAssets.byKey(key) ?? expect.fail(key);
