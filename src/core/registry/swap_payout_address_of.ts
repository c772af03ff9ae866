import { chainCapabilities } from '#/config/chain_capabilities';
import { capabilityOf } from '../wallet/capability_of';
import type { LifecycleWallet } from '../wallet/lifecycle_wallet';

/** Where a swap into this wallet pays out to: some providers can't pay to a chain's shielded addresses. */
export async function swapPayoutAddressOf(wallet: LifecycleWallet): Promise<string> {
  if (chainCapabilities[wallet.coin.name].transparentPayout) {
    const addresses = await capabilityOf(wallet, 'ReceiveAddressKindsOps')?.receiveAddresses();
    const transparent = addresses?.get('transparent');
    if (transparent) {
      return transparent;
    }
  }
  return wallet.getAddress();
}
