import { CoinType } from '../coins/coin_type';
import type { LifecycleWallet } from './lifecycle_wallet';

/** Whether leaving this wallet now breaks off its restore scan, which only Zano's engine demands. */
export function needsScanInterrupt(wallet: LifecycleWallet | null): boolean {
  return wallet !== null && !wallet.isClosed && wallet.coin === CoinType.zano && wallet.isRestoreScanActive;
}
