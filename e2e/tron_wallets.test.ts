import { startTron } from '../practice/tron/start_tron';
import { testTokenWallets } from './driver/test_token_wallets';

testTokenWallets({
  coin: 'tron',
  name: 'TRON',
  coins: { amount: 100_000_000n, text: '100 TRX' },
  usdt: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t',
  freeAddress: 'TBRop8PopYu8atWWez3g3ueVtSpsr4Rk59',
  stranger: 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH',
  sending: '/wallet/broadcasthex',
  start: startTron,
});
