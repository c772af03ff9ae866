/*
 * Checks the offer's cubit against a faked service, store and network: when it offers, when it
 * skips, and what it reports after turning on. Each case gets its own cubit and mocks from
 * newOffer, so no state passes between them. Cases run check before turnOn, because turnOn does
 * nothing until check has led to 'offering'.
 */
import { expect, test, vi } from 'vitest';
import { EnableOutcome } from '#/core/backup/sync/account_outcomes';
import { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import { BackupReadOnlyException } from '#/core/backup/sync/sync_exceptions';
import { SyncFailed, type SyncOutcome, SyncPaused, SyncPublished } from '#/core/backup/sync/sync_outcome';
import { CloudAccountStatus } from '#/core/backup/transport/cloud_account_status';
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { CloudStoreException } from '#/core/backup/transport/cloud_store_exception';
import { sampleCoverage, sampleStatus } from '#/features/cloud_backup/testing/sample_backup';
import { sampleWallets } from '#/features/duress/testing/sample_wallets';
import { CloudBackupOfferCubit } from './cloud_backup_offer_cubit';

const [wallet] = sampleWallets(1);
const on = sampleStatus();
/**
 * The backup is enabled in both statuses, but this one also lists the new wallet as published,
 * which is what makes walletCovered true.
 */
const safe = on.copyWith({ wallets: wallet && [sampleCoverage(wallet, 'published')] });
/**
 * With pauseReason null, the kind alone decides the error.
 */
const failedWith = (kind: string) =>
  new SyncFailed({ kind, message: '', willRetry: true, nextRetryAtMs: null, pauseReason: null });

/**
 * By default the backup is off, the account is available and enable publishes. Tests override
 * account fields here or swap the answers of the returned service's mocks.
 */
function newOffer(account: Partial<CloudAccountStatus> = {}, provider: CloudProvider = 'googleDrive') {
  const service = {
    status: vi.fn(async () => CloudBackupStatus.disabled),
    enable: vi.fn(async () => new EnableOutcome({ outcome: new SyncPublished() })),
  };
  const status = new CloudAccountStatus({
    provider,
    status: 'available',
    accountId: 'a',
    accountLabel: null,
    ...account,
  });
  const store = { provider, accountStatus: async () => status };
  const cubit = new CloudBackupOfferCubit({
    service,
    store,
    newWalletId: () => wallet?.id ?? null,
    network: { isConnected: async () => true },
  });
  return { cubit, service };
}

// 'noAccount' is offered on Google Drive but skipped on iCloud, while a temporary outage on iCloud
// doesn't prevent the offer.
test.each([
  ['offering', 'googleDrive', 'available'],
  ['offering', 'googleDrive', 'noAccount'],
  ['offering', 'icloud', 'temporarilyUnavailable'],
  ['skipped', 'icloud', 'noAccount'],
  ['skipped', 'googleDrive', 'restricted'],
  ['skipped', 'googleDrive', 'unsupported'],
] as const)('%s: %s, %s', async (expected, provider, status) => {
  const { cubit } = newOffer({ status }, provider);
  await cubit.check();
  expect(cubit.state.status).toBe(expected);
});

test('nothing is offered to who has it already, or when nobody knows', async () => {
  const [has, unknown] = [newOffer(), newOffer()];
  has.service.status.mockResolvedValue(on);
  unknown.service.status.mockRejectedValue(new Error('disk'));
  for (const { cubit, service } of [has, unknown]) {
    await cubit.check();
    // On a skipped offer this has to return early, so the recorded calls of enable stay an empty
    // list.
    await cubit.turnOn();
    expect([cubit.state.status, service.enable.mock.calls]).toEqual(['skipped', []]);
  }
});

// A row holds the status read after enable, what enable returns or throws, and the expected
// fields. 'throttled' first becomes 'offline' and then, as the faked network is connected,
// 'unreachable'.
test.each<[CloudBackupStatus, SyncOutcome | Error, object]>([
  [safe, new SyncPublished(), { status: 'on', walletCovered: true, error: null }],
  [safe, failedWith('offline'), { status: 'on', walletCovered: true, error: null }],
  [on, new SyncPublished(), { status: 'on', walletCovered: false, error: null }],
  [on, failedWith('throttled'), { status: 'on', walletCovered: false, error: 'unreachable' }],
  [
    on,
    new SyncPaused({ reason: 'accountChanged', detail: null }),
    { status: 'on', walletCovered: false, error: 'generic' },
  ],
  [CloudBackupStatus.disabled, new SyncPublished(), { status: 'offering', error: 'generic' }],
  [
    CloudBackupStatus.disabled,
    new CloudStoreException('throttled', ''),
    { status: 'offering', error: 'unreachable' },
  ],
  [CloudBackupStatus.disabled, new BackupReadOnlyException(), { status: 'offering', error: 'needsNewerApp' }],
])('%s after %s says whether the wallet is safe', async (status, outcome, state) => {
  const { cubit, service } = newOffer();
  await cubit.check();
  // Swapped only after check, which needs the default disabled status to reach 'offering'.
  service.status.mockResolvedValue(status);
  if (outcome instanceof Error) {
    service.enable.mockRejectedValue(outcome);
  } else {
    service.enable.mockResolvedValue(new EnableOutcome({ outcome }));
  }
  await cubit.turnOn();
  // Compares just the fields named in the row, so the 'offering' rows leave walletCovered open.
  expect(cubit.state).toMatchObject(state);
});
