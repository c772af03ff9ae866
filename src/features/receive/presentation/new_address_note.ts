import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { SolanaProtocol } from '#/core/money/coin_protocol';
import { ReceiveMessages } from '#/l10n/receive_messages';
import type { ReceiveState } from './receive_state';

/** What the first payment to a new account has to be; null when there is nothing to mind. */
export function newAddressNote({ coin, asset, accountActivated }: ReceiveState): string | null {
  if (accountActivated !== false) {
    return null;
  }
  if (coin !== CoinType.solana) {
    return ReceiveMessages.receiveAccountInactiveNote(coin.ticker);
  }
  const least = AmountFormatter.format(SolanaProtocol.suggestedFirstDepositAtomic, coin);
  return asset.id === nativeAsset(coin).id
    ? ReceiveMessages.receiveSolanaFirstDepositNote(`${least} ${coin.ticker}`)
    : null;
}
