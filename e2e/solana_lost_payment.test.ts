/*
 * Runs the shared lost payment test on a practice Solana chain.
 */
import { CoinType } from '#/core/coins/coin_type';
import { startSolanaChain } from './chains/solana';
import { testLostPayment } from './driver/test_lost_payment';

testLostPayment(CoinType.solana, startSolanaChain);
