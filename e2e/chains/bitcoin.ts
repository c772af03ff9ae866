/*
 * Starts a local chain under the rules of Bitcoin or Bitcoin Cash, puts an Electrum server in
 * front of it and lets a test fund, mine and read payments. The wallet's own holding is reckoned
 * by `coinChain` from what was funded and what the payee got.
 */
import { CoinType } from '#/core/coins/coin_type';
import { ElectrumServer } from '../../practice/bitcoin/electrum_server';
import { bitcoinCashRules } from '../../practice/bitcoin/local_chain/bitcoin_cash_rules';
import { bitcoinRules } from '../../practice/bitcoin/local_chain/bitcoin_rules';
import { LocalChain } from '../../practice/bitcoin/local_chain/local_chain';
import { startServer } from '../../practice/servers/start_server';
import { coinChain } from './coin_chain';
import type { StartedChain } from './wallet_chain';

/**
 * `name` looks up both this table and `CoinType`, so a key here has to exist there too.
 */
const chains = {
  bitcoin: { rules: bitcoinRules, payee: 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq' },
  bitcoinCash: {
    rules: bitcoinCashRules,
    payee: 'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a',
  },
};

export async function startBitcoinChain(name: keyof typeof chains): Promise<StartedChain> {
  const coin = CoinType[name];
  const { payee, rules } = chains[name];
  const chain = new LocalChain(rules);
  const server = await startServer(new ElectrumServer(chain));
  const bitcoin = coinChain({
    coin,
    payee,
    fund(address, amount) {
      chain.pay(address, amount);
      chain.mine();
    },
    mine: () => chain.mine(),
    payments: () => chain.paymentsTo(payee),
    loseAnswers() {
      // The fault strikes once the broadcast is done, so the payment is on the chain though its
      // sender hears nothing.
      server.breaks = { method: 'blockchain.transaction.broadcast', when: 'done' };
    },
    findAnswers() {
      server.breaks = null;
    },
  });
  return { settings: { [`${coin.ticker}_NODES`]: server.url }, of: () => bitcoin };
}
