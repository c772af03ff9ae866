/*
 * Turns the taps on the duress page into sheets, questions and pages, and passes the confirmed
 * result to the cubit. Changes that take something away are asked about first, and closing a sheet
 * without a choice changes nothing. The cubit holds the state, which is read anew at each action.
 */
import type { CoinType } from '#/core/coins/coin_type';
import type { WalletRecord } from '#/core/registry/wallet_record';
import { DuressMessages } from '#/l10n/duress_messages';
import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';
import { AddDecoyChoice } from './add_decoy_choice';
import { type DecoyChoice, DecoyDetails } from './decoy_details';
import { DecoyPhrasePage } from './decoy_phrase_page';
import type { DuressActions } from './duress_actions';
import type { DuressManageCubit } from './duress_manage_cubit';
import { duressQuestions } from './duress_questions';
import { showDuressSheet } from './duress_sheet';
import { HowToUse } from './how_to_use';

/** Opens the sheets, questions and pages that the duress page leads to, and does what comes of them. */
export function createDuressActions(router: Router, route: Route, manage: DuressManageCubit): DuressActions {
  // The page may be gone by the time a pushed one returns, and a closed cubit must not load again.
  const reload = () => (manage.isClosed ? undefined : manage.load());
  const isBackedUp = () => manage.state.backup?.switchedOn ?? false;
  const decoyCount = () => manage.state.status.decoys.length;

  const openDecoy = async (decoy: WalletRecord) => {
    // The last decoy can't be removed alone: with two decoys this is true, with one it is false.
    // To get rid of all, there is `deleteDecoys`.
    const isRemovable = decoyCount() > 1;
    const choice = await showDuressSheet<DecoyChoice>(router, decoy.displayName, (sheet) => (
      <DecoyDetails decoy={decoy} isRemovable={isRemovable} onChoose={(choice) => sheet.close(choice)} />
    ));
    if (choice === 'phrase') {
      await router.pushPage('decoyPhrase', () => <DecoyPhrasePage walletId={decoy.id} />);
      await reload();
    } else if (choice === 'remove' && (await duressQuestions.removeDecoy(router, isBackedUp()))) {
      await manage.removeDecoy(decoy.id);
    }
  };

  const addDecoy = async () => {
    const coin = await showDuressSheet<CoinType>(router, DuressMessages.addDecoy, (sheet) => (
      <AddDecoyChoice onPick={(coin) => sheet.close(coin)} />
    ));
    if (coin) {
      await manage.addDecoy(coin);
    }
  };

  const switchBackup = async (isOn: boolean) => {
    // Only switching off is asked about. When the answer is no, the cubit isn't called and the
    // toggle keeps its value.
    if (isOn || (await duressQuestions.leaveBackup(router))) {
      await manage.setBackupDecoys(isOn);
    }
  };

  const turnOff = async () => {
    if (await duressQuestions.turnOff(router, decoyCount())) {
      await manage.turnOff();
    }
  };

  const deleteDecoys = async () => {
    if (await duressQuestions.deleteDecoys(router, decoyCount(), isBackedUp())) {
      await manage.deleteDecoys();
    }
  };

  const showHowTo = () => {
    // Taken when the sheet opens, so an open sheet doesn't follow later changes of the state.
    const { biometricKind, backupProvider } = manage.state;
    return showDuressSheet(router, DuressMessages.howTo, () => (
      <HowToUse biometricKind={biometricKind} backupProvider={backupProvider} />
    ));
  };

  // The page's handlers return nothing, so `void` marks promises that nobody waits for. Only the
  // set-up is followed by a reload here, once its route is left.
  return {
    back: () => route.close(),
    openSetup: (mode) => void router.push('/settings/security/duress/setup', mode).then(reload),
    turnOffBiometrics: () => void manage.turnOffBiometrics(),
    openDecoy: (decoy) => void openDecoy(decoy),
    addDecoy: () => void addDecoy(),
    switchBackup: (isOn) => void switchBackup(isOn),
    restoreFromBackup: () => void manage.restoreFromBackup(),
    showHowTo: () => void showHowTo(),
    turnOff: () => void turnOff(),
    deleteDecoys: () => void deleteDecoys(),
  };
}
