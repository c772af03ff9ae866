/*
 * Shows the list of wallets in the gallery with made-up records and no bloc: taps and swipes
 * change local state or just wait, and the buttons do nothing.
 */
import { useState } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import { WalletRecord } from '#/core/registry/wallet_record';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { delay } from '#/toolkit/timers';
import { WalletsState } from './wallets_state';
import { WalletsView } from './wallets_view';

function loadedWallets(coin: CoinType): WalletsState {
  // The long name shows what a row does with text that may not fit.
  const names = [
    `${coin.displayName} Wallet`,
    'Savings for a journey around the whole world',
    `${coin.displayName} 3`,
  ];
  // The index serves as id and as time of creation, so the active wallet '0' is the first.
  const wallets = names.map(
    (displayName, index) =>
      new WalletRecord({
        id: `${index}`,
        coin,
        displayName,
        createdAt: index,
        restorePending: index === 1,
      }),
  );
  return WalletsState.initial.copyWith({ status: 'loaded', wallets, activeId: '0' });
}

/** A tap opens for a while, a swipe asks for a while. */
export default function Wallets({ coin }: GalleryPageProps) {
  const [state, setState] = useState(() => loadedWallets(coin));
  const open = async ({ id }: WalletRecord) => {
    setState(state.copyWith({ switchingId: id }));
    await delay(3_000);
    // `state` is still the one from before the tap, without a `switchingId`, so this also takes
    // the overlay away.
    setState(state.copyWith({ activeId: id }));
  };
  return (
    <WalletsView
      state={state}
      mayDelete
      onBack={() => {}}
      actions={{
        open: (record) => void open(record),
        delete: () => delay(1_000),
        restore: async () => {},
        create: async () => {},
      }}
    />
  );
}
