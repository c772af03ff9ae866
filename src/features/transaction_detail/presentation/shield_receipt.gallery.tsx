/*
 * Shows the shield card in its two looks, with a tap handler and without one.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { ShieldReceiptView } from './shield_receipt_view';

export default function ShieldReceiptGallery({ coin }: GalleryPageProps) {
  // For a coin without shielded pools the gallery page stays blank, as there is nothing to shield
  // into.
  if (!chainCapabilities[coin.name].shieldedPools) {
    return null;
  }
  return (
    <Samples>
      <Sample title="Offered">
        <ShieldReceiptView onShield={() => {}} />
      </Sample>
      <Sample title="A shield runs">
        <ShieldReceiptView />
      </Sample>
    </Samples>
  );
}
