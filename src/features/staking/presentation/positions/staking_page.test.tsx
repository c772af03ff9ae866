// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { type WalletSessionManager, walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { init } from '#/injection_container';
import { initPageServices } from '#/page_services';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { showDialog } from '#/toolkit/overlays/show_dialog';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { samplePosition, sampleSnapshot } from '../../testing/sample_stakes';
import StakingPage from './staking_page';

let session: WalletSessionManager;
let wallet: FakeLifecycleWallet;
let router: Router;

/**
 * Moves the fake clock inside act, so that React has rendered what followed before the next
 * assertion. With 0 ms only what is already due runs.
 */
const pass = (ms = 0) => act(async () => void (await vi.advanceTimersByTimeAsync(ms)));
const tap = async (key: string) => {
  // Takes the last match in the document when several elements carry the key. Without a match the
  // click lands on the body, and the missing element shows in the assertions that follow.
  fireEvent.click(screen.getAllByTestId(key).at(-1) ?? document.body);
  await pass();
};
/**
 * The routes above the first one, from the bottom up. Sheets and dialogs are routes too and appear
 * under their label.
 */
const open = () => router.routes.slice(1).map(({ spec }) => spec.name);
const said = () => sl.get(snackBarsToken).current?.message;

beforeEach(async () => {
  vi.useFakeTimers();
  await init(createFakeDevice());
  initPageServices();
  session = sl.get(walletSessionManagerToken);
  wallet = FakeLifecycleWallet.opened(CoinType.solana);
  wallet.stakes = sampleSnapshot([samplePosition('one')]);
  session.begin('solana_1', wallet);
  router = showPages({ '/': () => null, '/staking': () => <StakingPage />, '/staking/new': () => null });
  // push() settles only when the page is left, so awaiting it here would never end.
  await act(async () => void router.push('/staking'));
  await pass();
});
afterEach(async () => {
  cleanup();
  await Promise.resolve(); // State holders close a moment later.
  sl.get(snackBarsToken).clear();
  vi.useRealTimers();
  sl.reset();
});

test('an unstake is confirmed in a sheet, which closes itself, and told once', async () => {
  await tap('stake_position_one');
  expect(screen.getByTestId('stake_action_body').textContent).toContain('1.5 SOL stops earning');
  await tap('stake_action_confirm');
  expect([open(), said()]).toEqual([['/staking'], 'Unstake sent']);
  // Long enough for the snack bar to go and for both follow-ups, at 3 and 12 seconds, to run
  // without announcing the unstake again.
  await pass(20_000);
  expect(said()).toBeUndefined();
});

test('whoever closes the sheet during the send sees that it runs and hears of its end, and nothing else closes', async () => {
  await tap('stake_position_one');
  const sending = wallet.holdNext('commit');
  await tap('stake_action_confirm');
  // Pops the sheet while the commit is held. dismissPlan() leaves a plan that is being sent, so
  // the state keeps it.
  await act(async () => void router.maybePop());
  // With `submitting` true, busyPosition is the address of the plan, and the card shows progress
  // without any sheet.
  expect(within(screen.getByTestId('stake_position_one')).getByRole('progressbar')).toBeTruthy();
  // This dialog now lies on top, where the sheet was. The end of the send must not pop it in the
  // sheet's place.
  await act(async () => void showDialog(router, () => 'Something else', { label: 'Something else' }));
  sending.reject(new NetworkException('no route'));
  await pass();
  expect(open()).toEqual(['/staking', 'Something else']);
  expect(said()).toBe('No connection. Check your internet and try again.');
});

test('a sheet that is closed gives up what was built for it', async () => {
  await tap('stake_position_one');
  await act(async () => void router.maybePop());
  expect(wallet.calls.at(-1)).toEqual(['discard', 'pending-1']);
  // Giving up the plan has set it back to null. The page opens a sheet only on the change from no
  // plan to a plan, so this second tap depends on that.
  await tap('stake_position_one');
  expect(open()).toEqual(['/staking', 'Unstake']);
});

test('no sheet opens over the page to which somebody went on', async () => {
  const building = wallet.holdNext('buildUnstake');
  await tap('stake_position_one');
  await tap('staking_stake_cta');
  // The plan arrives while `/staking/new` is the topmost page, so the page's listener dismisses it
  // instead of opening a sheet.
  building.resolve();
  await pass();
  expect([open(), wallet.calls.at(-1)]).toEqual([
    ['/staking', '/staking/new'],
    ['discard', 'pending-1'],
  ]);
});

test('the sheet goes with the session, and with it what was built', async () => {
  await tap('stake_position_one');
  // Nobody touches the sheet here; the end of the session alone has to close it and give back what
  // was built.
  await act(async () => session.lock());
  expect(open()).toEqual(['/staking']);
  expect(wallet.calls).toContainEqual(['discard', 'pending-1']);
});

test('a new stake shows on the way back, though the network has never told of any', async () => {
  // A null readAt means no answer from the network, but with one position in the list
  // areStakesKnown is still true and the card is drawn.
  wallet.stakes = sampleSnapshot([samplePosition('new')]).copyWith({ readAt: null });
  await tap('staking_stake_cta');
  // Going back this way gives push() no true result, so the page calls showCached(), and that read
  // alone must find the new stake.
  await act(async () => void router.maybePop());
  await pass();
  expect(screen.getByTestId('stake_position_new')).toBeTruthy();
});
