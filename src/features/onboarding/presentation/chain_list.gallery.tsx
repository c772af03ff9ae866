/*
 * Shows ChainList with made-up wallets: a chain with two of them, one with its restore pending,
 * and a chain whose wallet has an overlong name. Only the order is kept as state, so a drag lasts
 * while the other callbacks do nothing.
 */
import { useState } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import { WalletRecord } from '#/core/registry/wallet_record';
import { ChainList } from './chain_list';
import { NetworkSelectionState } from './network_selection';

/**
 * The name serves as the id too, so activeWalletId 'Savings' means the first Zano wallet.
 */
const wallet = (coin: CoinType, displayName: string, restorePending = false) =>
  new WalletRecord({ id: displayName, coin, displayName, createdAt: 0, restorePending });

const state = new NetworkSelectionState({
  order: CoinType.values,
  wallets: new Map([
    [CoinType.zano, [wallet(CoinType.zano, 'Savings'), wallet(CoinType.zano, 'Old phone', true)]],
    [CoinType.monero, [wallet(CoinType.monero, 'A name that is much longer than the row it stands in')]],
  ]),
  activeWalletId: 'Savings',
  activeCoin: CoinType.zano,
  isLocked: false,
  canResumeRestore: true,
});

export default function Chains() {
  const [order, setOrder] = useState(state.order);
  return (
    <ChainList
      state={state.copyWith({ order })}
      provider="googleDrive"
      isInShell={false}
      onBack={() => {}}
      onReorder={setOrder}
      onWalletTap={() => {}}
      onManage={() => {}}
      onResumeRestore={() => {}}
    />
  );
}
