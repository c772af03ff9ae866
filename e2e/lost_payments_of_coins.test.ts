/*
 * Runs the shared lost-payment test for Bitcoin and Bitcoin Cash, each on its own chain.
 */
import { CoinType } from '#/core/coins/coin_type';
import { startBitcoinChain } from './chains/bitcoin';
import { testLostPayment } from './driver/test_lost_payment';

testLostPayment(CoinType.bitcoin, () => startBitcoinChain('bitcoin'));
testLostPayment(CoinType.bitcoinCash, () => startBitcoinChain('bitcoinCash'));
