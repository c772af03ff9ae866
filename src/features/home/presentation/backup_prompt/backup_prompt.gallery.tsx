/*
 * Shows the backup prompt once for each cloud state. The sample without a cloud backup also plays
 * the wallet that was never asked before, so both body texts appear.
 */
import { Samples } from '#/design_system/gallery/samples';
import { SheetSample } from '../../testing/sheet_sample';
import { BackupPromptView } from './backup_prompt_view';

export default function BackupPromptGallery() {
  return (
    <Samples>
      {(['on', 'off', null] as const).map((cloudBackup) => (
        <SheetSample key={cloudBackup} title={`Cloud backup: ${cloudBackup ?? 'none to offer'}`}>
          <BackupPromptView isFirst={cloudBackup === null} cloudBackup={cloudBackup} onChoose={() => {}} />
        </SheetSample>
      ))}
    </Samples>
  );
}
