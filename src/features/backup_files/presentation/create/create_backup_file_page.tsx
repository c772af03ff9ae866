/*
 * Builds one cubit for the visit and starts it at once, then hands it to the view together with a
 * way to close the route.
 */
import { backupFilePortToken } from '#/core/backup/file/backup_file_port';
import { SteadyAccent } from '#/design_system/theme/steady_accent';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { askForTap } from '../ask_for_tap';
import { createBackupFileCubitToken } from './create_backup_file_cubit';
import { CreateBackupFileView } from './create_backup_file_view';

export { initBackupFileDependencies as register } from '../../injection_container';

/** Saves all wallets into a file. It needs no open wallet, since that closes while phrases are read. */
export default function CreateBackupFilePage() {
  const router = useRouter();
  const route = useRoute();
  // The port is looked up with `askForTap(router)` and passed on to the cubit's token, so it is
  // bound to this page's router. That is why the token takes a port as its parameter.
  const cubit = useBloc(
    () => sl.get(createBackupFileCubitToken, sl.get(backupFilePortToken, askForTap(router))),
    (cubit) => void cubit.start(),
  );
  return (
    <SteadyAccent>
      <CreateBackupFileView cubit={cubit} onClose={() => route.close()} />
    </SteadyAccent>
  );
}
