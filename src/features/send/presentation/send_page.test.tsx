// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { Activity } from 'react';
import { afterEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { PendingSendTarget, pendingSendTargetToken } from '#/core/session/pending_send_target';
import { WalletSessionManager, walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';
import { Router } from '#/toolkit/navigation/router';
import { RouterContext } from '#/toolkit/navigation/use_router';
import SendPage from './send_page';

afterEach(() => {
  // Unmounting comes before the reset, because the page's cleanup still asks the locator for the
  // pending target. This matters when a failed expectation ends the test before its own unmount.
  cleanup();
  sl.reset();
});

test('what was scanned waits while another page covers this one, and is forgotten when it closes', () => {
  // The wallet isn't open yet, so there is no form that could take it.
  sl.registerSingleton(walletSessionManagerToken, new WalletSessionManager());
  const router = new Router({ routes: [], buildError: () => null });
  const pending = new PendingSendTarget();
  sl.registerSingleton(pendingSendTargetToken, pending);
  pending.set('t1abc', CoinType.zcash, { amount: '5' });
  // Activity hides the page without unmounting it, which ends ordinary effects but keeps the
  // component and its state.
  const pageIn = (mode: 'visible' | 'hidden') => (
    <RouterContext value={router}>
      <Activity mode={mode}>
        <SendPage />
      </Activity>
    </RouterContext>
  );
  const { rerender, unmount } = render(pageIn('visible'));
  rerender(pageIn('hidden'));
  // Getting the target back shows that hiding didn't consume it. Taking it also empties the
  // holder, so it has to be set again before the unmount can be tested.
  const target = pending.take();
  expect(target?.address).toBe('t1abc');
  pending.set('t1abc', CoinType.zcash);
  unmount();
  expect(pending.take()).toBeNull();
});
