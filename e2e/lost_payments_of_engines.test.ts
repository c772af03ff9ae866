/*
 * Runs the shared lost-payment test for Zano and Zcash, without starting a chain here.
 */
import { CoinType } from '#/core/coins/coin_type';
import { zanoOf } from './chains/zano';
import { zcashOf } from './chains/zcash';
import { testLostPayment } from './driver/test_lost_payment';

testLostPayment(CoinType.zano, () => ({ of: zanoOf }));
testLostPayment(CoinType.zcash, () => ({ of: zcashOf }));
