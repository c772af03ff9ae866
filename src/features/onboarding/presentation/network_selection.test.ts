/*
 * Runs the selection on a wallet life made for tests, with real services for order and wallets;
 * only the restore journal is a mock. The tests change the session, the stored order or the
 * journal, and then look at the state that the selection has drawn from them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { CoinOrderService } from '#/core/assets/coin_order_service';
import { CoinType } from '#/core/coins/coin_type';
import { ListWallets } from '#/core/lifecycle/list_wallets';
import { newWalletLife } from '#/core/lifecycle/testing/new_wallet_life';
import { PendingSwitch } from '#/core/session/pending_switch';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { NetworkSelection } from './network_selection';

let app: ReturnType<typeof newWalletLife>;
let selection: NetworkSelection;
const pendingResume = vi.fn<() => Promise<object | null>>();

function openPage(): NetworkSelection {
  const page = new NetworkSelection({
    coinOrder: new CoinOrderService(app.device.preferences),
    listWallets: new ListWallets(app.repository),
    session: app.session,
    activeWallet: app.activeWallet,
    cloudRestore: { provider: 'icloud', pendingResume },
  });
  // Only begins to listen; the journal isn't read until something calls `refresh`.
  page.start();
  return page;
}

beforeEach(() => {
  app = newWalletLife();
  // By default there is no journal, so no restore can go on.
  pendingResume.mockReset().mockResolvedValue(null);
  selection = openPage();
});

test('a wallet that opens is listed; one that is being opened is the active one already', async () => {
  expect(selection.state).toMatchObject({ hasWallets: false, activeCoin: null, isLocked: true });
  await app.addStored(CoinType.zano);
  await app.addStored(CoinType.monero);
  await app.activeWallet.write('zano_1');
  // The session tells its listeners, and the selection reads the wallets again, with those that
  // were stored above.
  app.session.begin('zano_1', FakeLifecycleWallet.opened(CoinType.zano), { unlockedWith: 'pin' });
  expect(selection.state).toMatchObject({ hasWallets: true, activeWalletId: 'zano_1', isLocked: false });
  expect(selection.state.walletsOf(CoinType.monero).map(({ id }) => id)).toEqual(['monero_1']);

  // The stored active wallet is still "zano_1", but the pending switch goes before it.
  app.session.beginPendingSwitch(new PendingSwitch({ walletId: 'monero_1', coin: CoinType.monero }));
  expect(selection.state).toMatchObject({ activeWalletId: 'monero_1', activeCoin: CoinType.monero });
  // Locking ends the pending switch, so the stored wallet counts again.
  app.session.lock();
  expect(selection.state).toMatchObject({ activeWalletId: 'zano_1', isLocked: true });
});

test('the order that the user gives the chains stays', () => {
  const order = selection.state.order.toReversed();
  selection.reorder(order);
  expect(selection.state.order).toEqual(order);
  // A second page on the same preferences finds the new order. Zano is last by default, so it
  // comes first in the reversed one.
  expect(openPage().state.order[0]).toBe(CoinType.zano);
});

test('an interrupted restore can go on until it has; an unreadable journal changes nothing', async () => {
  // Waits for the new answer, because `refresh` returns before the journal has been read.
  const answers = async (journal: object | null) => {
    pendingResume.mockResolvedValueOnce(journal);
    selection.refresh();
    await vi.waitFor(() => expect(selection.state.canResumeRestore).toBe(journal !== null));
  };
  await answers({});
  pendingResume.mockRejectedValueOnce(new Error('disk'));
  selection.refresh();
  await Promise.resolve();
  // The failed read leaves the earlier answer standing, here true.
  expect(selection.state.canResumeRestore).toBe(true);
  await answers(null);
});
