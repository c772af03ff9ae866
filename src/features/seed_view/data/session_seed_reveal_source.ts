/*
 * Reads the key material of the wallet that is open in the session and hands it on as
 * WalletSecrets. Where the chain has a restore height and the material lacks it, the wallet is
 * asked for it separately. A missing wallet or unreadable keys fail the reveal, a missing height
 * doesn't.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { WalletException } from '#/core/error/exceptions';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import type { LifecycleWallet } from '#/core/wallet/lifecycle_wallet';
import type { WalletKeyMaterial } from '#/core/wallet/wallet_key_material';
import type { SeedRevealSource } from '../domain/seed_reveal_source';
import { WalletSecrets } from '../domain/wallet_secrets';

/** Reveals the open wallet, whatever id it is asked for. */
export class SessionSeedRevealSource implements SeedRevealSource {
  readonly #session: WalletSessionManager;

  constructor(session: WalletSessionManager) {
    this.#session = session;
  }

  async fetch(): Promise<WalletSecrets> {
    // Taken once, so keys and height come from the same wallet even if the session changes during
    // the awaits.
    const { wallet } = this.#session;
    if (!wallet) {
      throw new WalletException('No on-device engine for the active session');
    }
    const material = await withHeight(await wallet.getKeyMaterial(), wallet);
    AppLogger.i('Seed reveal: key material read.');
    return WalletSecrets.available(material);
  }
}

/** Chains that scan from a height need it for a restore elsewhere; the keys alone are worth showing too. */
async function withHeight(material: WalletKeyMaterial, wallet: LifecycleWallet): Promise<WalletKeyMaterial> {
  const source = capabilityOf(wallet, 'RestoreHeightOps');
  // Any of these leaves the material as it is: a height is already there (0 counts, only null is
  // missing), the chain uses none, or the wallet can't tell it.
  if (material.restoreHeight !== null || !chainCapabilities[wallet.coin.name].restoreHeight || !source) {
    return material;
  }
  try {
    // Awaited inside the try; returned as a bare promise, a rejection would get past the catch and
    // cost the user the keys as well.
    return material.withRestoreHeight(await source.restoreHeight());
  } catch (error) {
    AppLogger.w(`Seed reveal: restore height unavailable: ${error}`);
    return material;
  }
}
