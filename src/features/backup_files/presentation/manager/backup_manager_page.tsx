import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useNow } from '#/toolkit/use_now';
import { BackupManagerView } from './backup_manager_view';
import { deviceCloud } from './device_cloud';
import { useCloudStatus } from './use_cloud_status';

/** Leads to all backups. It needs no open wallet, since that closes on pages that it opens. */
export default function BackupManagerPage() {
  const router = useRouter();
  const route = useRoute();
  const { provider, readStatus } = deviceCloud();
  const [status, refresh] = useCloudStatus(readStatus);
  const now = useNow(status?.enabled ?? false, 30_000);
  return (
    <BackupManagerView
      provider={provider}
      status={status}
      now={now}
      onBack={route.canPop ? () => route.close() : undefined}
      onOpen={(location) => void router.push(location).then(refresh)}
    />
  );
}
