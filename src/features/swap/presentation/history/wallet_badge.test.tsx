// @vitest-environment happy-dom
import { render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { sampleSwap } from '#/core/swaps/testing/sample_swap';
import { SwapHistoryRow } from './swap_history_row';
import { WalletBadge } from './wallet_badge';

/**
 * 68 characters: the prefix and 64 times "a".
 */
const fingerprint = `fp1:${'a'.repeat(64)}`;

// The wallet is null in each case, which sends the badge to its fallback text. Only the entry's
// changes can then decide the wording: the same fingerprint gives both answers, depending on
// isMadeHere.
test.each([
  [{ walletId: 'bitcoin_1' }, 'Deleted wallet'],
  [{ walletId: fingerprint, isMadeHere: true }, 'Deleted wallet'],
  [{ walletId: fingerprint }, 'Not on this phone'], // Nobody who has two phones has deleted it.
])('a swap of %o, which this phone doesn’t have, is one of a "%s"', (changes, expected) => {
  const entry = sampleSwap(changes);
  const row = new SwapHistoryRow({ entry, providerName: '', from: null, to: null, wallet: null });
  expect(render(<WalletBadge row={row} />).container.textContent).toBe(expected);
});
