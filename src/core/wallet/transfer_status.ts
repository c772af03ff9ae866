import type { Asset } from '../assets/asset';
import { confirmationThresholdFor } from './confirmation_threshold';

/** In the order in which a transfer passes through them. */
export type TransferStatus = 'pool' | 'pending' | 'confirmed';

export function transferStatus(confirmations: number, asset: Asset): TransferStatus {
  if (confirmations >= confirmationThresholdFor(asset)) {
    return 'confirmed';
  }
  return confirmations > 0 ? 'pending' : 'pool';
}
