import { useState } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import { WalletRecord } from '#/core/registry/wallet_record';
import { delay } from '#/toolkit/timers';
import { WalletsState } from './wallets_state';
import { WalletsView } from './wallets_view';

const wallets = ['Zano Wallet', 'Savings for a journey around the whole world', 'Zano 3'].map(
  (displayName, index) =>
    new WalletRecord({
      id: `${index}`,
      coin: CoinType.zano,
      displayName,
      createdAt: index,
      restorePending: index === 1,
    }),
);
const loaded = WalletsState.initial.copyWith({ status: 'loaded', wallets, activeId: '0' });

/** A tap opens for a while, a swipe asks for a while. */
export default function Wallets() {
  const [state, setState] = useState(loaded);
  const open = async ({ id }: WalletRecord) => {
    setState(loaded.copyWith({ switchingId: id }));
    await delay(3_000);
    setState(loaded.copyWith({ activeId: id }));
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
