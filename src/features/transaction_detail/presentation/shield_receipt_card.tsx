/*
 * Offers a shield on a payment that came in and was at least partly public. The outer component
 * decides by the transfer alone, so that other payments create no cubit; the inner one starts the
 * cubit, which reads the balance. A tap runs the cubit's shield, with a callback that opens the
 * confirmation, and the message it gives goes to the snack bars, even when the card has gone by
 * then.
 */
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { confirmShield } from '#/features/home/presentation/pools/confirm_shield';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { dueMoment } from '#/toolkit/overlays/quiet_moment';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { receiptShieldToken } from './receipt_shield';
import { ShieldReceiptView } from './shield_receipt_view';

/** For a payment that everybody can see: offers to make the wallet's transparent funds private. */
export function ShieldReceiptCard({ transfer: { incoming, privacy } }: { transfer: WalletTransfer }) {
  const isPublic = privacy === 'transparent' || privacy === 'mixed';
  return incoming && isPublic && <ShieldOffer />;
}

function ShieldOffer() {
  const router = useRouter();
  const route = useRoute();
  const receipt = useBloc(
    () => sl.get(receiptShieldToken),
    (receipt) => void receipt.start(),
  );
  const { isOffered, isBusy } = useBlocState(receipt, (state) => state);
  const shield = async () => {
    const message = await receipt.shield(async (shield) => {
      // The shield may be ready while the user types somewhere on the page. The question waits
      // then, so as not to take the keys.
      await dueMoment(route.isTop);
      // The page may be on its way out by then.
      return router.routes.includes(route) && confirmShield(router, { ...shield, owner: receipt });
    });
    if (message !== null) {
      sl.get(snackBarsToken).show(message);
    }
  };
  // Without a handler the view shows its button as busy.
  return isOffered && <ShieldReceiptView onShield={isBusy ? undefined : () => void shield()} />;
}
