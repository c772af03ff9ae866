// @vitest-environment happy-dom

import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import type { Router } from '#/toolkit/navigation/router';
import { tap } from '#/toolkit/navigation/testing/tap';
import { ShieldSubmittedNotice } from '../../domain/pool_action_notice';
import { newHome } from '../../testing/new_home';
import { showRouter } from '../../testing/show_router';
import type { WalletHomeBloc } from '../wallet_home_bloc';
import { WalletHomeLoadRequested, WalletHomeShieldRequested } from '../wallet_home_event';
import { showPoolBreakdownSheet } from './show_pool_breakdown_sheet';
import { showShieldConfirmSheet } from './show_shield_confirm_sheet';

/**
 * Made anew before each test, so that no wallet calls or routes carry over.
 */
let app: ReturnType<typeof newHome>;
let home: WalletHomeBloc;
let router: Router;

beforeEach(async () => {
  // Comes before the home is made, so that its timers are the fake ones too.
  vi.useFakeTimers();
  app = newHome(CoinType.zcash);
  // In ZEC, with its eight decimals, these are 0.002 and 1,234.
  app.wallet.pools = new Map([
    ['transparent', 200_000n],
    ['orchard', 123_400_000_000n],
  ]);
  app.wallet.emit(SyncedSyncStatus.instance);
  home = app.open();
  router = showRouter('/settings');
  home.add(new WalletHomeLoadRequested());
  // No time passes; this only lets the pending load finish before the test begins.
  await act(() => vi.advanceTimersByTimeAsync(0));
});
// The home closes while the timers are still fake.
afterEach(() => {
  home.close();
  cleanup();
  vi.useRealTimers();
});

/**
 * The rows' `viewKey` becomes `data-key`, which the queries by test id look for here.
 */
const row = (name: string) => screen.getByTestId(`pool_row_${name}`);

/**
 * The promise is not awaited, since it lasts as long as the sheet is open.
 */
const showPools = (hideAmounts: boolean, onShield = () => {}) =>
  act(async () => void showPoolBreakdownSheet(router, { home, hideAmounts, onShield }));

test('the pools add up, and the sheet is gone before the shield begins', async () => {
  let routesAtStart = 0;
  // Counts the routes at the very moment the shield is asked for. One means that just the page
  // below is left.
  await showPools(false, () => {
    routesAtStart = router.routes.length;
  });
  expect(row('transparent').textContent).toBe('Transparent0.002 ZEC');
  expect(row('sapling').textContent).toBe('Sapling (shielded)0 ZEC');
  expect(row('shielded_total').textContent).toBe('Shielded total1,234 ZEC');
  await tap('pool_breakdown_shield');
  expect(routesAtStart).toBe(1);
});

test('hidden pools still say that something is public', async () => {
  await showPools(true);
  // Not a single digit may show, be it in a row, the total or the text.
  expect(document.body.textContent).not.toMatch(/\d/);
  expect(row('transparent').dataset.warning).toBe('true');
  // Still more than nothing, so the warning stays, but too little to shield, so the button goes.
  // The open sheet has to follow the change by itself.
  app.wallet.pools = new Map([['transparent', 99_999n]]);
  await act(() => vi.advanceTimersByTimeAsync(15_000));
  expect(row('transparent').dataset.warning).toBe('true');
  expect(screen.queryByTestId('pool_breakdown_shield')).toBeNull();
});

/**
 * Has a shield prepared and asks for it. It fails early if there is no plan, so a test can't pass
 * without one.
 */
async function showPlan(): Promise<void> {
  home.add(new WalletHomeShieldRequested());
  await act(() => vi.advanceTimersByTimeAsync(0));
  const { shieldPlan } = home.state;
  if (!shieldPlan) {
    throw new Error('No shield was prepared');
  }
  await act(async () => void showShieldConfirmSheet(router, home, shieldPlan));
}
/**
 * How the prepared shield ended: the first "commit" or "discard" among the wallet's calls, or
 * undefined while it is still open.
 */
const ending = () => app.wallet.calls.filter(([name]) => name === 'commit' || name === 'discard')[0]?.[0];

test('only its button sends a shield', async () => {
  await showPlan();
  // The fee is taken off the amount: 200,000 less 1,000 leaves 199,000, which is 0.00199 ZEC.
  expect(screen.getByTestId('shield_confirm_title').textContent).toBe('Shield 0.00199 ZEC?');
  expect(screen.getByTestId('shield_confirm_fee').textContent).toBe('Network fee0.00001 ZEC');
  await tap('shield_confirm_send');
  expect(ending()).toBe('commit');
  expect(home.state.poolNotice).toEqual(new ShieldSubmittedNotice({ amount: 199_000n }));
});

test('a shield that is ready late takes no keys from another page, and asks for the last one alone', async () => {
  act(() => void router.push('/settings'));
  // A focused field stands for someone typing on the other page.
  const field = document.body.appendChild(document.createElement('input'));
  field.focus();
  await showPlan();
  // The second plan replaces the first one, whose sheet then no longer opens. That is why the
  // count below ends at three routes and not four.
  await showPlan();
  await act(() => vi.advanceTimersByTimeAsync(2_000));
  expect(router.routes.length).toBe(2);
  // Without the field nobody is typing any more, and the sheet may come up.
  field.remove();
  await act(() => vi.advanceTimersByTimeAsync(2_000));
  expect(router.routes.length).toBe(3);
});

test('a sheet that is pushed away sets the funds free', async () => {
  await showPlan();
  // The sheet closes without an answer, which counts as a no.
  await act(async () => void router.maybePop());
  expect([ending(), home.state.shieldPlan]).toEqual(['discard', null]);
});

test('nothing is left to confirm when the wallet closes', async () => {
  await showPlan();
  // The sheet closes along with its home, and the plan is discarded instead of being left open.
  await act(async () => home.close());
  expect([ending(), router.routes.length]).toEqual(['discard', 1]);
});
