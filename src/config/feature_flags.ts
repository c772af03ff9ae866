import type { CoinType } from '#/core/coins/coin_type';
import { chainCapabilities } from './chain_capabilities';
import { Env } from './env';
import { StoreRegion } from './store_region';

export const FeatureFlags = {
  /** False where the store's region doesn't allow exchange features. */
  get enableSwap(): boolean {
    return !StoreRegion.exchangeFeaturesHidden;
  },

  get enableSwapDApps(): boolean {
    return FeatureFlags.enableSwap;
  },

  /** Whether Zano wallets offer addresses on other chains, for coins that arrive as tdUSD. Not in this version. */
  get directDeposit(): boolean {
    return Env.optional('DIRECT_DEPOSIT', '') === 'on';
  },

  /** Whether coins are bought and sold for money on the swap page. Not in this version. */
  get enableRamp(): boolean {
    return Env.optional('RAMP', '') === 'on';
  },

  nativeStakingFor: (coin: CoinType): boolean => chainCapabilities[coin.name].nativeStaking,

  dAppBrowserFor: (coin: CoinType): boolean => chainCapabilities[coin.name].dAppBrowser,
};
