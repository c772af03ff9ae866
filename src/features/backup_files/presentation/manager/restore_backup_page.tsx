/*
 * Shows the restore choices with the device's cloud provider and turns each into a navigation:
 * replace for the cloud or file restore, and for closing a pop, or '/onboarding' when the route
 * can't pop.
 */
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { RestoreChooser } from './chooser_view';
import { deviceCloud } from './device_cloud';

export default function RestoreBackupPage() {
  const router = useRouter();
  const route = useRoute();
  return (
    <RestoreChooser
      provider={deviceCloud().provider}
      onClose={() => (route.canPop ? route.close() : router.go('/onboarding'))}
      onCloud={() => void router.replace('/onboarding/cloud-restore')}
      onFiles={() => void router.replace('/onboarding/file-restore')}
    />
  );
}
