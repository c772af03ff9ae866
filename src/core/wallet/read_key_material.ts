import { chainCapabilities } from '#/config/chain_capabilities';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { capabilityOf } from './capability_of';
import type { LifecycleWallet } from './lifecycle_wallet';
import type { WalletKeyMaterial } from './wallet_key_material';

/**
 * What an open wallet reveals. Chains that scan from a height need it for a restore elsewhere; the keys alone are worth
 * showing too. `who` begins the log line.
 */
export async function readKeyMaterial(wallet: LifecycleWallet, who: string): Promise<WalletKeyMaterial> {
  const material = await wallet.getKeyMaterial();
  const source = capabilityOf(wallet, 'RestoreHeightOps');
  if (material.restoreHeight !== null || !chainCapabilities[wallet.coin.name].restoreHeight || !source) {
    return material;
  }
  try {
    return material.withRestoreHeight(await source.restoreHeight());
  } catch (error) {
    AppLogger.w(`${who}: restore height unavailable (${errorType(error)}).`);
    return material;
  }
}
