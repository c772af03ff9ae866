import { CoinType } from '#/core/coins/coin_type';
import { UnlockState } from './unlock_state';
import { UnlockView } from './unlock_view';

export default function Unlock() {
  return (
    <UnlockView
      state={UnlockState.initial}
      walletName="Savings for a journey around the whole world"
      coin={CoinType.bitcoinCash}
      onPin={() => {}}
      onBiometric={() => {}}
      onSwitchWallet={() => {}}
    />
  );
}
