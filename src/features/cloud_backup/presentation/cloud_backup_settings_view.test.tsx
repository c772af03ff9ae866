// @vitest-environment happy-dom

import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WalletRecreated } from '#/core/backup/restore/wallet_recreation';
import { RestoreToDeviceOutcome } from '#/core/backup/sync/account_outcomes';
import { SyncPublished } from '#/core/backup/sync/sync_outcome';
import { CloudAccountStatus } from '#/core/backup/transport/cloud_account_status';
import { CoinType } from '#/core/coins/coin_type';
import { ok } from '#/core/error/result';
import { WalletSessionManager, walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { tap } from '#/toolkit/navigation/testing/tap';
import { useRoute } from '#/toolkit/navigation/use_route';
import { FakeBackupEngine } from '../testing/fake_backup_engine';
import { sampleBackedUp } from '../testing/sample_backup';
import { CloudBackupSettingsBloc } from './cloud_backup_settings_bloc';
import { CloudBackupLoadRequested } from './cloud_backup_settings_event';
import { CloudBackupSettingsView } from './cloud_backup_settings_view';
import { createCloudBackupActions } from './create_cloud_backup_actions';

/**
 * Resolves without doing anything, but records its arguments in order, so a test can compare the
 * whole on/off sequence.
 */
const setKeepAwake = vi.fn(async (_on: boolean) => {});
/**
 * Returns a do-nothing function so that the stub fits the `replace` signature the view's props ask
 * for.
 */
const replace = vi.fn(() => () => {});
/**
 * Stands for a restore that went through: the wallet was recreated and the sync after it was
 * published. Tests that expect no restore check that this was never called.
 */
const restoreToThisDevice = vi.fn(async () => {
  const recreation = new WalletRecreated({ walletId: 'new' });
  return new RestoreToDeviceOutcome({ recreation, outcome: new SyncPublished() });
});
let engine: FakeBackupEngine;
let bloc: CloudBackupSettingsBloc;
let router: Router;
let open: FakeLifecycleWallet;

/**
 * Built as a component because `useRoute` is a hook and needs the route the page is shown in. The
 * actions are the real ones, so taps run through the real sheets to the bloc.
 */
function Page() {
  const actions = createCloudBackupActions(router, useRoute(), bloc);
  return (
    <CloudBackupSettingsView
      bloc={bloc}
      actions={actions}
      screen={{ setKeepAwake }}
      snackBars={{ replace }}
    />
  );
}

beforeEach(async () => {
  // The mocks live at module level and outlast each test. Without clearing their calls, the
  // "exactly once" checks would also count calls from earlier tests.
  vi.clearAllMocks();
  const session = new WalletSessionManager();
  open = new FakeLifecycleWallet(CoinType.zano);
  // The open wallet is kept in `open`, so a test can change its state after the page is up.
  session.begin('zano_0', open);
  sl.registerSingleton(walletSessionManagerToken, session);
  engine = new FakeBackupEngine();
  engine.isOn = true;
  // Four backed-up wallets, one for each set of overrides: on this phone and archived, only in the
  // backup, only in the backup and archived, and only in the backup with an unknown cause. The
  // tests address them as zano_0, monero_1, bitcoin_2 and ethereum_3.
  engine.wallets = sampleBackedUp(4, CoinType.zano, [
    { archived: true },
    { onThisDevice: false },
    { onThisDevice: false, archived: true },
    { onThisDevice: false, unknownCause: 'newerVersion' },
  ]);
  bloc = new CloudBackupSettingsBloc({
    service: engine,
    scheduler: engine,
    store: {
      provider: 'googleDrive',
      accountStatus: async () =>
        new CloudAccountStatus({
          provider: 'googleDrive',
          status: 'available',
          accountId: 'anna',
          accountLabel: null,
        }),
    },
    checkOptions: { call: async () => ok(false) },
    reauthenticate: { call: async () => ok() },
    restoreToThisDevice,
    // No interrupted restore, so its banner stays out of the page and the restore entry isn't
    // hidden by it.
    interruptedRestore: async () => null,
    network: { isConnected: async () => true },
  });
  router = showPages({ '/': () => null, '/backup': () => <Page /> });
  // Pushed on top of '/', so there is a page to go back to. The promise of the push is dropped
  // rather than awaited.
  await act(async () => void router.push('/backup'));
  await act(async () => bloc.add(new CloudBackupLoadRequested()));
});
afterEach(() => {
  // The page is unmounted before the bloc closes, so it isn't left rendered over a closed one.
  cleanup();
  sl.reset();
  bloc.close();
});

const isThere = (key: string) => screen.queryByTestId(key) !== null;

test('the screen stays on while the backup works, and what came of it is told once', async () => {
  // Holds the upload open until the test resolves it, which makes the busy state in between
  // observable.
  const upload = Promise.withResolvers<void>();
  engine.before = () => upload.promise;
  await tap('cloud_backup_back_up_now');
  expect(screen.getByTestId('cloud_backup_busy').textContent).toContain('Backing up…');
  // The whole call list is compared, so an early switch back to false would fail here.
  expect(setKeepAwake.mock.calls).toEqual([[true]]);
  await act(async () => upload.resolve());
  expect(setKeepAwake.mock.calls).toEqual([[true], [false]]);
  expect(replace).toHaveBeenCalledExactlyOnceWith('Backed up.');
  // The view reports the notice as shown right after the snack bar, and that empties it. Were it
  // to stay, the state would still carry a message already told.
  expect(bloc.state.notice).toBeNull();
});

// Restoring is offered only for a wallet that is missing from this phone and has no unknown cause.
// So monero_1 and bitcoin_2 get it, archived or not, while zano_0 is already here and ethereum_3
// has the cause 'newerVersion', which leaves them with removal.
test.each([
  ['zano_0', 'cloud_backup_remove_confirm'],
  ['monero_1', 'cloud_backup_restore_wallet_confirm'],
  ['bitcoin_2', 'cloud_backup_restore_wallet_confirm'],
  ['ethereum_3', 'cloud_backup_remove_confirm'],
])('the menu of %s offers %s', async (wallet, offer) => {
  await tap(`cloud_backup_wallet_menu_${wallet}`);
  expect(isThere(offer)).toBe(true);
});

test('a wallet of another phone comes to this one by two taps', async () => {
  await tap('cloud_backup_wallet_menu_monero_1');
  await tap('cloud_backup_restore_wallet_confirm');
  expect(restoreToThisDevice).toHaveBeenCalledExactlyOnceWith('monero_1');
  expect(replace).toHaveBeenCalledExactlyOnceWith('Wallet restored to this phone.');
});

// The second column is how many restores the answer leads to: none after cancelling, one after
// confirming.
test.each([
  ['stop_recovery_cancel', 0],
  ['stop_recovery_confirm', 1],
])('while the open wallet recovers its history it is asked first (%s)', async (answer, restores) => {
  open.isRestoreScanActive = true;
  await tap('cloud_backup_wallet_menu_monero_1');
  await tap('cloud_backup_restore_wallet_confirm');
  // Checked while the question is still open: the request has to wait for the answer, not merely
  // be undone by it.
  expect(restoreToThisDevice).not.toHaveBeenCalled();
  await tap(answer);
  expect(restoreToThisDevice).toHaveBeenCalledTimes(restores);
});

// The restore sheet's secondary choice leads to the removal sheet, and confirming there leads to
// the PIN. The missing switch shows that the PIN has taken the place of the settings.
test('who goes back from the PIN removes nothing', async () => {
  await tap('cloud_backup_wallet_menu_monero_1');
  await tap('cloud_backup_remove_secondary');
  await tap('cloud_backup_remove_confirm');
  expect(isThere('cloud_backup_toggle')).toBe(false);
  // `maybePop` goes through the view's pop scope, which cancels the PIN instead of leaving the
  // page.
  await act(async () => void router.maybePop());
  expect(isThere('cloud_backup_toggle')).toBe(true);
  expect(bloc.state).toMatchObject({ status: 'ready', pending: null });
  // The list is compared in full, so a removal that reached the engine would show up beside
  // 'verify'.
  expect(engine.calls).toEqual(['verify']);
});
