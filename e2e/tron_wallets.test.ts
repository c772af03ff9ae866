import { testTokenWallets } from './driver/test_token_wallets';
import { startTron } from './servers/start_tron';

testTokenWallets({
  coin: 'tron',
  name: 'TRON',
  coins: { amount: 100_000_000n, text: '100 TRX' },
  usdt: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t',
  freeAddress: 'TBRop8PopYu8atWWez3g3ueVtSpsr4Rk59',
  stranger: 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH',
  sending: '/wallet/broadcasthex',
  start: startTron,
  // Nothing on this chain keeps the same payment from being made a second time, but the wallet does.
  async onDoubt(app) {
    await app.key('send_review').tap();
    await app.key('send_confirm').tap();
    await app.text('Sent!').waitFor();
  },
});
