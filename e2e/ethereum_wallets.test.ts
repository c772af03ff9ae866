/*
 * Runs the shared token wallet tests for Ethereum; the amount is in wei, so 5n * 10n ** 17n is 0.5
 * ETH.
 */
import { startEthereum } from '../practice/ethereum/start_ethereum';
import { testTokenWallets } from './driver/test_token_wallets';

testTokenWallets({
  coin: 'ethereum',
  name: 'Ethereum',
  coins: { amount: 5n * 10n ** 17n, text: '0.5 ETH' },
  usdt: '0xdAC17F958D2ee523a2206206994597C13D831ec7',
  freeAddress: '0x1000000000000000000000000000000000000001',
  stranger: '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed',
  sending: 'eth_sendRawTransaction',
  start: startEthereum,
});
