/*
 * Shows the locked balance view for the chosen coin in several states, and offers a button that
 * opens the real sheet. The samples pass a fixed summary straight to the view, while the sheet
 * reads its summary from a state holder, as it does in the app.
 */
import { GlassButton } from '#/design_system/controls/glass_button';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { CardSheet } from '#/design_system/surfaces/card_sheet';
import { Cubit } from '#/toolkit/bloc';
import { useRouter } from '#/toolkit/navigation/use_router';
import { sampleLockedBalance } from '../../testing/sample_locked_balance';
import { LockedBalanceView } from './locked_balance_view';
import { showLockedBalanceSheet } from './show_locked_balance_sheet';

/**
 * The sheet needs a state holder but only the locked balance from it, so a cubit with that one
 * field will do.
 */
class SampleHome extends Cubit<{ readonly lockedBalance: ReturnType<typeof sampleLockedBalance> }> {}

export default function LockedBalanceGallery({ coin }: GalleryPageProps) {
  const router = useRouter();
  // Each entry is a title, a summary and whether amounts are hidden. "as const" keeps them as
  // tuples, so each part has its own type when taken apart below.
  const samples = [
    ['A payment confirms', sampleLockedBalance(coin), false],
    [
      'All of several assets',
      sampleLockedBalance(coin, { locked: 1_234_567.8912, unlocked: 0, tokens: 3 }),
      false,
    ],
    ['Several assets', sampleLockedBalance(coin, { unlocked: 1_234_567.8912, tokens: 3 }), false],
    ['Hidden', sampleLockedBalance(coin), true],
    ['Nothing explains the lock', sampleLockedBalance(coin, { explained: false }), false],
  ] as const;
  const open = () => {
    // A new holder for each opening, so that one sheet's state doesn't carry over to the next.
    const home = new SampleHome({ lockedBalance: sampleLockedBalance(coin) });
    void showLockedBalanceSheet(router, { home, hideAmounts: false });
  };
  return (
    <Samples>
      <GlassButton label="Open the sheet" onPressed={open} />
      {samples.map(([title, summary, hideAmounts]) => (
        <Sample key={title} title={title}>
          <div style={{ margin: '0 -20px' }}>
            <CardSheet>
              <LockedBalanceView summary={summary} hideAmounts={hideAmounts} onClose={() => {}} />
            </CardSheet>
          </div>
        </Sample>
      ))}
    </Samples>
  );
}
