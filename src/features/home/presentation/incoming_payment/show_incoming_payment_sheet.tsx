/*
 * Opens a sheet for a payment that has just arrived and keeps it up to date from the home's state.
 * The sheet reads price and transfer through selectors, remembers the last version of its own
 * payment, and closes together with the home. Its result decides what follows: a transfer leads to
 * the page of that transaction, no result ends there.
 */
import { useState } from 'react';
import { assetForId } from '#/core/assets/asset_for_id';
import { nativeAsset } from '#/core/assets/native_asset';
import { AppRoutes } from '#/core/navigation/app_routes';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { IncomingPaymentMessages } from '#/l10n/incoming_payment_messages';
import type { StateHolder } from '#/toolkit/bloc';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { WalletHomeState } from '../wallet_home_state';
import { IncomingPaymentView } from './incoming_payment_view';

interface IncomingPaymentSheetProps {
  readonly home: StateHolder<WalletHomeState>;
  readonly transfer: WalletTransfer;
  readonly hideAmounts: boolean;
}

/** Announces a payment and follows it while it confirms. Resolves when the sheet closes. */
export async function showIncomingPaymentSheet(
  router: Router,
  props: IncomingPaymentSheetProps,
): Promise<void> {
  // The result is the transfer passed to route.close() by the link; Done closes without one.
  const viewed = await showSheet<WalletTransfer>(router, () => <IncomingPaymentSheet {...props} />, {
    label: IncomingPaymentMessages.title,
    transparent: true,
    opensByItself: true,
  });
  if (viewed) {
    // Pushed after the sheet is gone, so the page doesn't land on top of it. Not awaited, or the
    // caller would wait for the page too.
    void router.push(AppRoutes.transactionDetailFor(viewed.txId), viewed);
  }
}

function IncomingPaymentSheet({ home, transfer: arrived, hideAmounts }: IncomingPaymentSheetProps) {
  const route = useRoute<WalletTransfer>();
  useCloseWith(home);
  const { coin } = home.state;
  // Taken from the transfer that arrived. It can't go stale, as useLatest accepts only transfers
  // with the same asset id.
  const asset = arrived.assetId === '' ? nativeAsset(coin) : assetForId(arrived.assetId);
  const usdPrice = useBlocState(home, ({ usdPrices }) => usdPrices.get(asset.id) ?? null);
  const transfer = useLatest(home, arrived);
  return (
    <IncomingPaymentView
      coin={coin}
      transfer={transfer}
      asset={asset}
      usdPrice={usdPrice}
      hideAmounts={hideAmounts}
      onViewTransaction={transfer.txId === '' ? undefined : () => route.close(transfer)}
      onDone={() => route.close()}
    />
  );
}

/** The transfer as the wallet told of it last, also when newer ones have taken its place in the list. */
function useLatest(home: StateHolder<WalletHomeState>, arrived: WalletTransfer): WalletTransfer {
  // The id alone isn't enough: one transaction can move several assets, and can appear as outgoing
  // too.
  const { txId, assetId } = arrived;
  const listed = useBlocState(home, ({ recentTransfers }) =>
    recentTransfers.find((other) => other.incoming && other.txId === txId && other.assetId === assetId),
  );
  // Keeps the last version seen, for when the payment drops out of the recent transfers.
  const [latest, setLatest] = useState(arrived);
  // Setting state while rendering makes React render again at once. The comparison ends this,
  // because on the next pass both are the same object.
  if (listed && listed !== latest) {
    setLatest(listed);
  }
  return listed ?? latest;
}
