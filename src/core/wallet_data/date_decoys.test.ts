/*
 * Gives a real and a decoy profile one wallet apiece, runs `dateDecoys` and looks at the decoy's
 * date and prices. The real wallet is dated 700, so a result of 700 means that its date was
 * copied, and another value that the decoy kept its own state.
 */
import { expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../coins/coin_type';
import type { AppPreferences } from '../preferences/stored_keys';
import { WalletRegistry } from '../registry/wallet_registry';
import { dateDecoys } from './date_decoys';

const prices = '{"hour":1,"usd":{"bitcoin":5}}';

async function wallet(
  preferences: AppPreferences,
  displayName: string,
  { isKnown = true, createdAt = 0 } = {},
): Promise<void> {
  // `dateDecoys` makes registries of its own, so the wallets reach it through the preferences
  // alone. The name serves as the id too, which is why the snapshot keys below end in it.
  const registry = new WalletRegistry(preferences);
  await registry.add({ id: displayName, coin: CoinType.bitcoin, displayName, createdAt });
  // A balance of zero is still a known one. Without this call `dateDecoys` must pass the wallet
  // over.
  if (isKnown) {
    await registry.setBalance(displayName, 0n);
  }
}

interface Decoy {
  readonly own: number | null;
  readonly isKnown?: boolean;
  readonly createdAt?: number;
  readonly name?: string;
}

// A date is copied only if it is later than both the decoy's own and its creation: 700 beats 500,
// but neither 900 nor a wallet made at 800.
test.each<[string, Decoy, number | null]>([
  ['was never opened', { own: null }, 700],
  ['was opened long ago', { own: 500 }, 700],
  ['was open after the real one', { own: 900 }, 900],
  ['came from a backup and was never opened', { own: null, isKnown: false }, null],
  ['was made since, and has its name by chance', { own: null, createdAt: 800 }, null],
  ['stands for no wallet', { own: 500, name: 'Other' }, 500],
])('a decoy that %s', async (_, { own, name = 'Savings', ...made }, wanted) => {
  const [real, decoy] = [new FakePreferences(), new FakePreferences()];
  await wallet(real, 'Savings');
  await real.setInt('wallet_snapshot_synced_at_Savings', 700);
  await real.setString('wallet_snapshot_prices_Savings', prices);
  await wallet(decoy, name, made);
  if (own !== null) {
    await decoy.setInt(`wallet_snapshot_synced_at_${name}`, own);
  }
  await dateDecoys(real, decoy);
  expect(decoy.getInt(`wallet_snapshot_synced_at_${name}`)).toBe(wanted);
  // The decoy starts without prices, so finding some proves a copy. They must come together with
  // the date or not at all.
  expect(decoy.getString(`wallet_snapshot_prices_${name}`)).toBe(wanted === 700 ? prices : null);
});
