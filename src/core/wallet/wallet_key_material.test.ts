import { expect, test } from 'vitest';
import { equals } from '#/toolkit/equality';
import { WalletKeyMaterial } from './wallet_key_material';

test.each([
  ['  ', ''],
  [` ${'0'.repeat(64)}\n`, ''],
  [' 00a0 ', '00a0'],
])('the key "%s" is kept as "%s"', (given, kept) => {
  const material = new WalletKeyMaterial({ secretSpendKey: given });
  expect(material.secretSpendKey).toBe(kept);
  expect(material.hasAny).toBe(kept !== '');
});

test('secrets take no part in comparisons and texts', () => {
  const material = new WalletKeyMaterial({ seed: ' abandon \n about ', passphrase: 'hunter2' });
  expect(equals(material, new WalletKeyMaterial())).toBe(true);
  expect(equals(material, material.withRestoreHeight(5))).toBe(false);
  expect(`${material}`).not.toMatch(/abandon|hunter2/);
  expect(material.withRestoreHeight(5).seedWords).toEqual(['abandon', 'about']);
});
