/*
 * Tells the user in an alert that the camera is off. The alert has a single button, which closes
 * the alert's own route and leaves the page beneath it open.
 */
import { AppAlert } from '#/design_system/alerts/app_alert';
import { showAppAlert } from '#/design_system/alerts/show_app_alert';
import { RampMessages } from '#/l10n/ramp_messages';
import type { Router } from '#/toolkit/navigation/router';

export function showCameraBlocked(router: Router): void {
  // Nobody waits for the alert: its one button gives no answer to act on.
  void showAppAlert(router, (route) => <CameraBlocked onClose={() => route.close()} />, {
    label: RampMessages.cameraIsOff,
  });
}

/** The app can't open the settings in which people change it. */
export function CameraBlocked({ onClose }: { readonly onClose: () => void }) {
  const { cameraIsOff, cameraIsOffHint, ok } = RampMessages;
  return (
    <AppAlert
      title={cameraIsOff}
      message={cameraIsOffHint}
      actions={[{ label: ok, style: 'preferred', viewKey: 'moonpay_camera_ok', onPressed: onClose }]}
    />
  );
}
