/*
 * Pays, mines and reads balances on the Zano ledger that belongs to one app, so the app has to be
 * started before its chain can be had. Balances are read from the ledger, not from the app's
 * screens.
 */
import { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { heldBy } from '#/core/wallet/zano/testing/held_by';
import { fundAddress } from '../../host/engines/zano/fund_address';
import { unlockConfirmations } from '../../host/engines/zano/ledger';
import { walletKeysOf } from '../../host/engines/zano/wallet_keys';
import type { App } from '../driver/app';
import { zanoLedgerOf } from '../driver/zano_ledger';
import type { WalletChain } from './wallet_chain';

const coin = CoinType.zano;
/**
 * The seed is 32 bytes of 7, independent of the app under test.
 */
const { address: payee } = walletKeysOf(new Uint8Array(32).fill(7));

export function zanoOf(app: App): WalletChain {
  const ledger = zanoLedgerOf(app);
  return {
    coin,
    payee,
    fund: (address, amount) =>
      fundAddress(app.dataFolder, address, AmountFormatter.format(amount, coin), coin.ticker),
    // Mines as many blocks as an output needs to unlock, so change can be spent again.
    mine: () => ledger.mine(unlockConfirmations),
    received: () => heldBy(ledger, payee),
    held: (address) => heldBy(ledger, address),
    loseAnswers: () => app.configureEngine('zano', { lostAnswers: { send_transaction: '' } }),
    findAnswers() {}, // An engine that starts anew loses none.
  };
}
