/*
 * Takes the user from choosing a backup file to the restore view. The cubit starts picking as soon
 * as the page has it; its state then decides between an empty scaffold, the password step and the
 * restore. A listener handles the two endings without contents, rejection and cancelling. Once
 * there are contents, a second bloc is made from them and given to the shared restore view.
 */
import { backupFilePortToken } from '#/core/backup/file/backup_file_port';
import type { FileBackupContents } from '#/core/backup/file/file_backup_results';
import { AppAlert } from '#/design_system/alerts/app_alert';
import { showAppAlert } from '#/design_system/alerts/show_app_alert';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { SteadyAccent } from '#/design_system/theme/steady_accent';
import { SensitiveScreen } from '#/design_system/views/sensitive_screen';
import { CloudRestoreStarted } from '#/features/restore/presentation/cloud_restore_event';
import { RestoreView } from '#/features/restore/presentation/restore_view';
import { useRestoreExits } from '#/features/restore/presentation/use_restore_exits';
import { BackupMessages } from '#/l10n/backup_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { askForTap } from '../ask_for_tap';
import { fileRestoreBlocToken } from './file_restore_bloc_token';
import { openBackupFileCubitToken } from './open_backup_file_cubit';
import type { OpenBackupFileError } from './open_backup_file_state';
import { OpenPasswordStep } from './open_password_step';

export { initBackupFileDependencies as register } from '../../injection_container';

/** Opens a backup file and brings back what it holds. It needs no open wallet, since that closes meanwhile. */
export default function FileRestorePage() {
  const router = useRouter();
  const { leave } = useRestoreExits();
  // The cubit takes its port as a parameter, and the port takes askForTap with this page's router,
  // so both are requested here.
  const cubit = useBloc(
    () => sl.get(openBackupFileCubitToken, sl.get(backupFilePortToken, askForTap(router))),
    (cubit) => void cubit.pick(),
  );
  const state = useBlocState(cubit, (state) => state);
  // Popping is allowed in every step but 'opening', the same step in which OpenPasswordStep leaves
  // out its back action.
  usePopScope(state.step !== 'opening');
  useBlocListener(cubit, async ({ step, error }, previous) => {
    // Changes within a step, such as an error cleared by typing, must neither show a dialog nor
    // leave the page.
    if (step === previous.step) {
      return;
    }
    if (step === 'rejected') {
      await showRejected(router, error ?? 'failed');
    }
    // The dialog was awaited before this, so the cubit may have been closed meanwhile, and then
    // there is no page left to leave.
    if ((step === 'rejected' || step === 'cancelled') && !cubit.isClosed) {
      leave();
    }
  });
  return (
    <SteadyAccent>
      {state.contents ? (
        <FileRestore contents={state.contents} />
      ) : state.step === 'password' || state.step === 'opening' ? (
        <SensitiveScreen>
          <OpenPasswordStep
            state={state}
            onEdited={() => cubit.passwordEdited()}
            onOpen={(password) => void cubit.open(password)}
            onBack={leave}
          />
        </SensitiveScreen>
      ) : (
        // A dialog is in front of it.
        <GlassScaffold>{null}</GlassScaffold>
      )}
    </SteadyAccent>
  );
}

/**
 * A component of its own, because hooks can't be called conditionally: the restore bloc is first
 * requested when contents exist.
 */
function FileRestore({ contents }: { contents: FileBackupContents }) {
  const exits = useRestoreExits();
  const bloc = useBloc(
    () => sl.get(fileRestoreBlocToken, contents),
    (bloc) => bloc.add(new CloudRestoreStarted()),
  );
  return <RestoreView fromFile bloc={bloc} exits={exits} screen={sl.get(deviceToken).screen} />;
}

/**
 * Resolves when the dialog is closed, which the listener awaits before leaving. A tap beside the
 * dialog doesn't dismiss it, so the message has to be confirmed.
 */
function showRejected(router: Router, error: OpenBackupFileError): Promise<null> {
  const title = BackupMessages.openErrors[error];
  return showAppAlert<null>(
    router,
    (route) => (
      <AppAlert
        title={title}
        viewKey="backup_rejected"
        actions={[
          {
            label: BackupMessages.ok,
            style: 'preferred',
            viewKey: 'backup_rejected_ok',
            onPressed: () => route.close(),
          },
        ]}
      />
    ),
    { label: title, barrierDismissible: false },
  );
}
