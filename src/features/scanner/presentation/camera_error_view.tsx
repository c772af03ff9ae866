/*
 * Shows the reason for a missing camera picture, as an alert that screen readers announce when it
 * appears. The Record type demands a message for each reason, so a new one won't compile without
 * it.
 */
import { CameraOffIcon } from '#/design_system/icons/icons';
import { ScannerMessages } from '#/l10n/scanner_messages';
import type { CameraError } from '#/platform/camera/camera';
import styles from './camera_error_view.module.css';

const messages: Record<CameraError['reason'], string> = {
  refused: ScannerMessages.cameraRefused,
  noCamera: ScannerMessages.noCamera,
  failed: ScannerMessages.cameraFailed,
};

/** In the place of the picture, inside the viewfinder. */
export function CameraErrorView({ reason }: Pick<CameraError, 'reason'>) {
  return (
    <div className={styles.view} role="alert">
      <CameraOffIcon size={32} />
      <p>{messages[reason]}</p>
    </div>
  );
}
