/*
 * Table-driven checks that one text and one flag give exactly the expected ScanResult. A row lists
 * only the fields that differ from an empty result, so a field set by mistake fails it too.
 */
import { expect, test } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { WcPairingUri } from '../wallet_connect/wc_pairing_uri';
import { parseScannedText } from './parse_scanned_text';
import { ScanResult } from './scan_result';

const nothing = new ScanResult({
  address: '',
  amount: null,
  chainId: null,
  memo: null,
  references: [],
  problem: null,
  atomicAmount: null,
  assetId: null,
  assetTicker: null,
  coin: null,
  pairing: null,
});
/**
 * 64 hex digits, used as both the topic and the symKey.
 */
const topic = 'ab'.repeat(32);
const code = `wc:${topic}@2?relay-protocol=irn&symKey=${topic}`;

// The same code runs with the flag on and off: a pairing first, then the problem "walletConnect".
test.each([
  ['qpm2qsz', true, { address: 'qpm2qsz' }],
  ['monero:44AF?tx_amount=1.5', false, { address: '44AF', amount: '1.5', coin: CoinType.monero }],
  ['zcash:u1q?amount=x', false, { problem: 'invalidAmount', coin: CoinType.zcash }],
  [code, true, { pairing: new WcPairingUri({ topic }) }],
  [code, false, { problem: 'walletConnect' }],
  [`wc:${topic}@1`, true, { problem: 'walletConnectOutdated' }],
  [`wc:${topic}@2`, true, { problem: 'walletConnectMalformed' }],
] as const)('"%s", WalletConnect %s', (text, allowWalletConnect, expected) => {
  expect(parseScannedText(text, allowWalletConnect)).toEqual(nothing.copyWith(expected));
});
