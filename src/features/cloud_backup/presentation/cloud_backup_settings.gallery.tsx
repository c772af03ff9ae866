/*
 * Shows the cloud backup settings page in the gallery, once for each state worth looking at. The
 * states are built by hand from two bases, one with the backup off and one with it on, and go
 * straight into SettingsStep, so no bloc or cloud is involved. Each sample is a function of the
 * coin that the gallery has chosen, and returns a state with the height to show it at.
 */
import type { CoinType } from '#/core/coins/coin_type';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { sampleWallets } from '#/features/duress/testing/sample_wallets';
import { InterruptedRestore } from '../domain/interrupted_restore';
import { sampleBackedUp, sampleCoverage, sampleStatus } from '../testing/sample_backup';
import type { CloudBackupActions } from './cloud_backup_actions';
import { CloudBackupSettingsState } from './cloud_backup_settings_state';
import { SettingsStep } from './settings_step';

/**
 * Presses do nothing here: a sample stays in the state it was given.
 */
const press = () => {};
const actions: CloudBackupActions = {
  back: press,
  toggle: press,
  backUpNow: press,
  check: press,
  openRestore: press,
  manageBackedUp: press,
  addBack: press,
  erase: press,
};

/**
 * The base of all samples, directly or through "on". The label is a long path with spaces, which
 * shows how the account row breaks its lines.
 */
const off = CloudBackupSettingsState.initial.copyWith({
  status: 'ready',
  provider: 'googleDrive',
  accountLinked: true,
  accountLabel: '/home/anna/Documents of the whole family/Cloud',
});
const on = off.copyWith({ backup: sampleStatus(), remoteWalletsLoaded: true });

/** Wallets of every kind that a backup can hold or lack. */
function mixed(first: CoinType): CloudBackupSettingsState {
  // Skips the first two of the eight wallets and gives each of the next five its own coverage.
  // Each may be undefined to the compiler, hence the guards below and the filter that drops the
  // gaps.
  const [, , waiting, failed, locked, deferred, removed] = sampleWallets(8, first);
  const wallets = [
    waiting && sampleCoverage(waiting, 'captured'),
    failed && sampleCoverage(failed, 'failed'),
    locked && sampleCoverage(locked, 'needsPassphrase'),
    deferred && sampleCoverage(deferred, 'deferred'),
    removed && sampleCoverage(removed, 'removed'),
  ];
  // The two lists are separate: "backup" tells how the wallets of this device are covered,
  // "remoteWallets" what the cloud holds, including wallets that are missing here or can't be
  // read.
  return on.copyWith({
    backup: sampleStatus({ wallets: wallets.filter((wallet) => wallet !== undefined), dirty: true }),
    remoteWallets: sampleBackedUp(8, first, [
      {},
      { onThisDevice: false },
      { onThisDevice: false, archived: true },
      { onThisDevice: false, unknownCause: 'newerVersion' },
      { onThisDevice: false, unknownCause: 'wrongNetwork', network: 'testnet' },
      { onThisDevice: false, unknownCause: 'wrongNetwork', network: 'mainnet' },
      { onThisDevice: false, unknownCause: 'unknownCoin', coin: null, coinName: 'pebble' },
    ]),
  });
}

/**
 * The key is both the title and the React key, so it must be unique. The height is in pixels and
 * set by hand; a state that shows more rows needs a larger one, such as 1500 for one wallet and
 * 2200 for eight.
 */
const samples: Record<string, (coin: CoinType) => [state: CloudBackupSettingsState, height: number]> = {
  off: () => [off, 1100],
  'off, and signed out': () => [off.copyWith({ accountLinked: false, error: 'noAccount' }), 1100],
  'not on this device': () => [off.copyWith({ accountLinked: false, supported: false }), 900],
  'a restore was stopped': () => [
    off.copyWith({ interruptedRestore: new InterruptedRestore({ restored: 3, total: 8 }) }),
    1100,
  ],
  'being switched on': () => [
    off.copyWith({ status: 'working', work: 'enabling', progressDone: 3, progressTotal: 8 }),
    1200,
  ],
  'one wallet': (coin) => [on.copyWith({ remoteWallets: sampleBackedUp(1, coin) }), 1500],
  'eight wallets': (coin) => [on.copyWith({ remoteWallets: sampleBackedUp(8, coin) }), 2200],
  'wallets of all kinds': (coin) => [mixed(coin), 3100],
  'wallets being read': () => [on.copyWith({ remoteWalletsLoaded: false }), 1400],
  'wallets that can’t be read': (coin) => [
    on.copyWith({ remoteWallets: sampleBackedUp(1, coin), remoteWalletsError: 'unreachable' }),
    1600,
  ],
  'an empty backup': () => [on, 1400],
};

export default function CloudBackupPages({ coin }: GalleryPageProps) {
  return (
    <Samples>
      {Object.entries(samples).map(([title, sample]) => {
        // The page is drawn in a box of this height, 20 pixels wider on either side than the
        // sample. Its clock stands still at 25 hours after the epoch, so times relative to now
        // look the same on each visit.
        const [state, height] = sample(coin);
        return (
          <Sample key={title} title={title}>
            <div style={{ height, margin: '0 -20px' }}>
              <SettingsStep state={state} actions={actions} now={new Date(25 * 60 * 60 * 1000)} />
            </div>
          </Sample>
        );
      })}
    </Samples>
  );
}
