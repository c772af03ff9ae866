/*
 * Gallery page that shows the wallet action sheets side by side: removal for a wallet on this
 * phone, restore for one only in the backup, and adding back for one taken out of it. The sheets
 * come from the same builders the settings page uses, and choosing in them does nothing.
 */
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { CardSheet } from '#/design_system/surfaces/card_sheet';
import { sampleWallets } from '#/features/duress/testing/sample_wallets';
import { sampleBackedUp, sampleCoverage } from '../testing/sample_backup';
import { WalletActionSheet, type WalletSheet } from './wallet_action_sheet';
import { addBackSheet, removeSheet, restoreSheet } from './wallet_sheets';

const provider = 'Google Drive';

export default function CloudBackupSheets({ coin }: GalleryPageProps) {
  // The first sample keeps the defaults, the second is absent from this phone and archived. Array
  // elements may be undefined by type, hence the `&&` guards below and the empty card when a sheet
  // is missing.
  const [here, elsewhere] = sampleBackedUp(2, coin, [{}, { onThisDevice: false, archived: true }]);
  const [, removed] = sampleWallets(2, coin);
  const sheets: Record<string, WalletSheet | undefined> = {
    'on this phone': here && removeSheet(here, provider),
    'only in the backup': elsewhere && restoreSheet(elsewhere, provider),
    'removed from the backup': removed && addBackSheet(sampleCoverage(removed, 'removed'), provider),
  };
  return (
    <Samples>
      {Object.entries(sheets).map(([title, sheet]) => (
        <Sample key={title} title={title}>
          <div style={{ margin: '0 -20px' }}>
            <CardSheet>{sheet && <WalletActionSheet sheet={sheet} onChoose={() => {}} />}</CardSheet>
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
