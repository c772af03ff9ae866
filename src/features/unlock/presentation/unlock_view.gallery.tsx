/*
 * Draws the unlock view in its initial state with idle callbacks and a very long wallet name,
 * which puts the pill's layout to the test.
 */
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { UnlockState } from './unlock_state';
import { UnlockView } from './unlock_view';

export default function Unlock({ coin }: GalleryPageProps) {
  return (
    <UnlockView
      state={UnlockState.initial}
      walletName="Savings for a journey around the whole world"
      coin={coin}
      onPin={() => {}}
      onBiometric={() => {}}
      onSwitchWallet={() => {}}
    />
  );
}
