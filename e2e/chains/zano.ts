import { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { coinsOf } from '../../host/engines/zano/coins_of';
import { fundAddress } from '../../host/engines/zano/fund_address';
import { Ledger, unlockConfirmations } from '../../host/engines/zano/ledger';
import { ledgerPath } from '../../host/engines/zano/ledger_path';
import { walletKeysOf } from '../../host/engines/zano/wallet_keys';
import { createAppPaths } from '../../host/storage/app_paths';
import type { App } from '../driver/app';
import type { WalletChain } from './wallet_chain';

const coin = CoinType.zano;
const { address: payee } = walletKeysOf(new Uint8Array(32).fill(7));

export function zanoOf(app: App): WalletChain {
  const ledger = new Ledger(createAppPaths(app.dataFolder).resolve(ledgerPath));
  const held = async (address: string) => {
    const height = await ledger.height();
    const coins = coinsOf(address, ledger.transactionsOf(address), height);
    return coins.reduce((sum, { amount }) => sum + amount, 0n);
  };
  return {
    coin,
    payee,
    fund: (address, amount) =>
      fundAddress(app.dataFolder, address, AmountFormatter.format(amount, coin), coin.ticker),
    mine: () => ledger.mine(unlockConfirmations),
    received: () => held(payee),
    held,
    loseAnswers: () => app.configureEngine('zano', { lostAnswers: { send_transaction: '' } }),
    findAnswers() {}, // An engine that starts anew loses none.
  };
}
