import { CoinType } from '#/core/coins/coin_type';
import { startEthereumChain } from './chains/ethereum';
import { startTronChain } from './chains/tron';
import { testLostPayment } from './driver/test_lost_payment';

testLostPayment(CoinType.ethereum, startEthereumChain);
testLostPayment(CoinType.tron, startTronChain);
