/*
 * Shows the choices for saving a backup, with the device's cloud provider and whether its backup
 * is on. The status is null until a read has succeeded and counts as off, so the chooser needn't
 * wait.
 */
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { SaveChooser } from './chooser_view';
import { deviceCloud } from './device_cloud';
import { useCloudStatus } from './use_cloud_status';

export default function SaveBackupPage() {
  const router = useRouter();
  const route = useRoute();
  const { provider, readStatus } = deviceCloud();
  const [status] = useCloudStatus(readStatus);
  return (
    <SaveChooser
      provider={provider}
      isOn={status?.enabled ?? false}
      onClose={() => route.close()}
      onCloud={() => void router.replace('/settings/cloud-backup')}
      onFiles={() => void router.replace('/settings/backup/file')}
    />
  );
}
