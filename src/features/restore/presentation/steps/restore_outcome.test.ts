/*
 * Runs `outcomeOf` over a table of partial reports, each laid over the empty one, and checks the
 * wording, the completeness and the next step. The cases keep to the cloud path, as `fromFile` is
 * false throughout.
 */
import { expect, test } from 'vitest';
import { CloudRestoreReport } from '#/core/backup/restore/restore_source';
import { RestoreAdoption } from '#/core/backup/sync/account_outcomes';
import { WalletMessages } from '#/l10n/wallet_messages';
import { CloudRestoreState } from '../cloud_restore_state';
import { outcomeOf } from './restore_outcome';

const adoption = new RestoreAdoption({ recordsApplied: 3 });
/**
 * This reason brings no next step, unlike the full disk further down, which brings 'Try again'.
 */
const failed = new Map([['x', 'wallet id is taken']]);

// A row without its last element expects `next` to be null.
test.each<[Partial<CloudRestoreReport>, string, string | undefined, boolean, string?]>([
  [{ restored: ['a', 'b'], adoption }, '2 wallets restored', 'Cloud backup is on for this phone.', true],
  [{ restored: ['a'], adoption, failed }, '1 wallet restored', 'Cloud backup is on for this phone.', false],
  [
    { restored: ['a'], alreadyHere: ['a'], adoption },
    'App data restored',
    'Cloud backup is on for this phone.',
    true,
  ],
  [
    { restored: ['a', 'b'], alreadyHere: ['b'], stopped: true },
    'Restore stopped',
    '1 wallet is on this phone. Come back to continue the rest.',
    false,
    'Continue restore',
  ],
  [
    { restored: ['a'], failed: new Map([['x', WalletMessages.diskFull]]), adoptionError: 'full' },
    '1 wallet restored',
    "Some app data couldn't be added.",
    false,
    'Try again',
  ],
  [{ failed, adoptionError: 'full' }, 'Nothing was restored', "Some app data couldn't be added.", false],
])('%j is told as "%s"', (report, title, text, isComplete, next) => {
  const state = CloudRestoreState.initial('googleDrive').copyWith({
    report: CloudRestoreReport.empty.copyWith(report),
  });
  // `toMatchObject` lets further fields pass, so the tone and the view key of the note aren't
  // checked here.
  const outcome = outcomeOf(state, false);
  expect(outcome).toMatchObject({ title, note: { text }, isComplete, next: next ?? null });
});
