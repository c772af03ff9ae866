/*
 * Shows the contents of the duress sheets in the gallery, each inside the same card and cancel
 * frame as in a real sheet, but without a router. Choices and cancel lead nowhere.
 */
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { CardSheet } from '#/design_system/surfaces/card_sheet';
import { sampleWallets } from '../../testing/sample_wallets';
import { AddDecoyChoice } from './add_decoy_choice';
import { DecoyDetails } from './decoy_details';
import { DuressSheet } from './duress_sheet';
import { HowToUse } from './how_to_use';

const press = () => {};

export default function DuressSheets({ coin }: GalleryPageProps) {
  // Elements taken out of an array may be undefined, hence the guards before each is used below.
  const [decoy, longNamed] = sampleWallets(2, coin);
  // The second decoy loses its address to bring up the text for an unknown one, and it shows the
  // remove button that the first lacks. The how-to sample names a backup provider, so its cloud
  // tip is included.
  const sheets = {
    'one decoy': decoy && <DecoyDetails decoy={decoy} isRemovable={false} onChoose={press} />,
    'one of several, never opened': longNamed && (
      <DecoyDetails decoy={longNamed.copyWith({ receiveAddress: null })} isRemovable onChoose={press} />
    ),
    'a new decoy': <AddDecoyChoice onPick={press} />,
    'how to use it': <HowToUse biometricKind="fingerprint" backupProvider="icloud" />,
  };
  return (
    <Samples>
      {Object.entries(sheets).map(([title, sheet]) => (
        <Sample key={title} title={title}>
          <div style={{ margin: '0 -20px' }}>
            <CardSheet>
              <DuressSheet onCancel={press}>{sheet}</DuressSheet>
            </CardSheet>
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
