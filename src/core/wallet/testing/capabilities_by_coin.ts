import type { CoinName } from '../../coins/coin_type';
import type { CapabilityName } from '../capability_of';

const ratePriced: readonly CapabilityName[] = ['WalletEngineOps', 'RatePricedEngineOps'];

/** What the wallet of each chain can do. */
export const capabilitiesByCoin: Record<CoinName, readonly CapabilityName[]> = {
  zano: ['WalletEngineOps', 'ZanoSwapOps', 'ZanoCompanionOps'],
  monero: [...ratePriced, 'RestoreHeightOps'],
  bitcoin: [...ratePriced, 'SyncNowOps'],
  ethereum: [...ratePriced, 'SyncNowOps', 'TokenDirectoryOps'],
  zcash: [
    ...ratePriced,
    'SyncNowOps',
    'RestoreHeightOps',
    'ReceiveAddressKindsOps',
    'PoolBalancesOps',
    'ShieldFundsOps',
    'PoolMigrationOps',
  ],
  tron: [...ratePriced, 'SyncNowOps', 'TokenDirectoryOps'],
  bitcoinCash: [...ratePriced, 'SyncNowOps'],
  solana: [...ratePriced, 'SyncNowOps', 'TokenDirectoryOps', 'StakingOps'],
};
