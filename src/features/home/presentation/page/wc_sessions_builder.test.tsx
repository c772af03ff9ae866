// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import {
  WalletConnectService,
  type WcSessionEntry,
  walletConnectServiceToken,
} from '#/core/wallet_connect/wallet_connect_service';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { WcSessionsBuilder } from './wc_sessions_builder';

/**
 * `vi.mock` is moved above the imports, and so must be what its factory uses. A plain constant
 * would not be set yet when the factory runs.
 */
const { walletConnectAvailable } = vi.hoisted(() => ({ walletConnectAvailable: vi.fn(() => true) }));
vi.mock('#/core/wallet_connect/wallet_connect_available', () => ({ walletConnectAvailable }));

const shop = { topic: 'a', name: 'Shop', url: 'https://shop.test' };
const game = { topic: 'b', name: 'Game', url: 'https://game.test' };

/**
 * Lets a test set the open sessions directly, with no real connection behind them.
 */
class ConnectedService extends WalletConnectService {
  override openWalletSessions: readonly WcSessionEntry[] = [];

  /**
   * The list is replaced before the listeners are told, because they read it again when they hear
   * of the change.
   */
  change(sessions: readonly WcSessionEntry[]): void {
    this.openWalletSessions = sessions;
    this.notifyListeners();
  }
}

/**
 * The service has to be registered before the pages are shown: the builder looks it up while it
 * renders.
 */
function open(): { service: ConnectedService; router: Router } {
  const preferences = new FakePreferences();
  const service = new ConnectedService({ preferences, hasWallets: () => true, isDecoy: () => false });
  sl.registerSingleton(walletConnectServiceToken, service);
  const router = showPages({
    '/': () => (
      <WcSessionsBuilder>
        {(openDapps) => openDapps && <button type="button" data-key="open" onClick={openDapps} />}
      </WcSessionsBuilder>
    ),
  });
  return { service, router };
}

// The page goes first, so that nothing mounted still uses the service when the locator is emptied.
// Each test registers its own.
afterEach(() => {
  cleanup();
  sl.reset();
});

test('connected dApps can be listed as long as there are any', async () => {
  const { service, router } = open();
  expect(screen.queryByTestId('open')).toBeNull();

  await act(async () => service.change([shop, game]));
  // Both taps come before the import has settled and so note the same top route. The first one
  // opens the sheet; the second then finds another route on top and stops.
  await act(async () => {
    fireEvent.click(screen.getByTestId('open'));
    fireEvent.click(screen.getByTestId('open'));
    await vi.dynamicImportSettled();
  });
  expect(router.routes).toHaveLength(2);
  screen.getByRole('heading', { name: 'Connected dApps' });
  expect(screen.getAllByRole('listitem').map(({ textContent }) => textContent)).toEqual([
    'Shophttps://shop.test',
    'Gamehttps://game.test',
  ]);

  // One session is left, so the sheet stays and just loses a row.
  await act(async () => service.change([game]));
  expect(router.routes).toHaveLength(2);
  expect(screen.getAllByRole('listitem')).toHaveLength(1);

  // With the last session gone the sheet closes by itself, from two routes to one, and the button
  // goes too.
  await act(async () => service.change([]));
  expect(router.routes).toHaveLength(1);
  expect(screen.queryByTestId('open')).toBeNull();
});

test('a version without such connections offers none', async () => {
  // Only the first call says no. That is enough, because the follower is then never mounted and
  // nothing listens to the change below.
  walletConnectAvailable.mockReturnValueOnce(false);
  const { service } = open();
  await act(async () => service.change([shop]));
  expect(screen.queryByTestId('open')).toBeNull();
});
