// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { AliasBannerStore } from '#/core/aliases/alias_banner_store';
import { CoinType } from '#/core/coins/coin_type';
import { ConnectingSyncStatus, SyncedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import { AliasController } from '#/features/aliases/presentation/alias_controller';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { HomeAliasBanner } from './home_alias_banner';

const connecting = new ConnectingSyncStatus();
const synced = SyncedSyncStatus.instance;
/**
 * Shared by all calls of `follow` on purpose: a dismissal stored here has to reach the controllers
 * made later.
 */
const preferences = new FakePreferences();

afterEach(cleanup);

/** The banner's state after each status, for a wallet that has these aliases. */
async function follow(coin: CoinType, own: readonly string[], ...statuses: readonly SyncStatus[]) {
  const aliases = new AliasController({
    aliases: {
      resolveAlias: vi.fn(),
      getAliasReward: vi.fn(),
      getMyAliases: async () => own,
      registerAlias: vi.fn(),
      unclearAlias: null,
    },
    banners: new AliasBannerStore(preferences),
    walletId: 'wallet',
  });
  const banner = (syncStatus: SyncStatus) => (
    <HomeAliasBanner coin={coin} syncStatus={syncStatus} aliases={aliases} onRegister={() => {}} />
  );
  // Mounted empty first, so that all statuses go through `rerender` to one banner, which keeps
  // what it remembers between them.
  const { rerender } = render(null);
  const seen = [];
  for (const status of statuses) {
    // The asynchronous `act` lets the promise of `getMyAliases` settle before the screen is
    // searched.
    await act(async () => rerender(banner(status)));
    seen.push(screen.queryByText('Register') !== null);
  }
  return seen;
}

test('an alias is offered once a Zano wallet without one was synced, until the user declines', async () => {
  // No offer with an alias already there, nor on a chain without aliases.
  expect(await follow(CoinType.zano, ['alice'], synced)).toEqual([false]);
  expect(await follow(CoinType.monero, [], synced)).toEqual([false]);
  cleanup();
  // Nothing before the first sync; afterwards the offer stays, even while the wallet connects
  // again.
  expect(await follow(CoinType.zano, [], connecting, synced, connecting)).toEqual([false, true, true]);
  fireEvent.click(screen.getByRole('button', { name: 'Dismiss' }));
  expect(screen.queryByText('Register')).toBeNull();
  cleanup();
  // A new controller on the same preferences: the refusal was stored and not just kept in memory.
  expect(await follow(CoinType.zano, [], synced)).toEqual([false]);
});
