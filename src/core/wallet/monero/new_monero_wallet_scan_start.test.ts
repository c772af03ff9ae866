import { expect, test } from 'vitest';
import { newMoneroWalletScanStart } from './new_monero_wallet_scan_start';

test('a new wallet is scanned from a week before it was made', () => {
  expect(newMoneroWalletScanStart(new Date('2026-08-15'))).toBe(3_735_223 + 720 - 2880);
});
