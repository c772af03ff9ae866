/*
 * Reads and feeds the Zcash ledger file in one app's data folder. The payee's payments are picked
 * out of its transactions, and `coinChain` reckons from them what the wallet has left.
 */
import { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import accounts from '#/core/wallet/zcash/testing/zcash_accounts.json';
import { Ledger, sumOf } from '../../host/engines/zcash/ledger';
import { ledgerPath } from '../../host/engines/zcash/ledger_path';
import { fundAddress } from '../../host/engines/zcash/pay_address';
import { createAppPaths } from '../../host/storage/app_paths';
import type { App } from '../driver/app';
import { coinChain } from './coin_chain';
import type { WalletChain } from './wallet_chain';

const coin = CoinType.zcash;
const payee = accounts[0]?.unifiedAddress ?? '';

export function zcashOf(app: App): WalletChain {
  const ledger = new Ledger(createAppPaths(app.dataFolder).resolve(ledgerPath));
  return coinChain({
    coin,
    payee,
    fund: (address, amount) =>
      fundAddress(app.dataFolder, { address, amount: AmountFormatter.format(amount, coin) }),
    mine: () => ledger.mine(),
    async payments() {
      await ledger.height();
      // Outputs of 3 and 4 to the payee, 2 of change and a fee of 1 become one payment of 7 with
      // fee 1; of funds of 20, 12 are left. A transaction that pays the payee nothing gives `[]`,
      // which `flatMap` drops.
      return [...ledger.transactions.values()].flatMap(({ fee, outputs }) => {
        const amount = sumOf(outputs.filter(({ address }) => address === payee));
        return amount > 0n ? { amount, fee } : [];
      });
    },
    loseAnswers: () => app.configureEngine('zcash', { lostAnswers: { broadcast: 'connection reset' } }),
    findAnswers() {}, // An engine that starts anew loses none.
  });
}
