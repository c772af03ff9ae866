import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { initSampleWallet } from '../../testing/init_sample_wallet';
import { sampleSent } from '../../testing/sample_send_state';
import { SendSuccessView } from './send_success_view';

initSampleWallet('Everyday wallet');

export default function SendSuccess({ coin }: GalleryPageProps) {
  return (
    <ZareriBackground>
      <SendSuccessView state={sampleSent(coin)} add={() => {}} onLeave={() => {}} />
    </ZareriBackground>
  );
}
