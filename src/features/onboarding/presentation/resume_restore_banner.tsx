/*
 * Draws a banner that is one large button for going on with a cloud restore. Its text names the
 * provider, and how far the restore came stands below if it is given. Whether there is an onTap
 * decides alone if the button can be pressed.
 */
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { providerName } from '#/core/backup/transport/provider_name';
import { CloudDownloadIcon } from '#/design_system/icons/icons';
import { NetworkMessages } from '#/l10n/network_messages';
import styles from './resume_restore_banner.module.css';

interface ResumeRestoreBannerProps {
  readonly provider: CloudProvider | null;
  /** How far it came. */
  readonly detail?: string;
  /** Left out: it can't go on now. */
  readonly onTap?: () => void;
  readonly viewKey?: string;
}

export function ResumeRestoreBanner({
  provider,
  detail,
  onTap,
  viewKey = 'cloud_restore_resume_banner',
}: ResumeRestoreBannerProps) {
  // Without onTap the ripple attribute gets undefined, which makes React leave it out; false would
  // be written as text.
  return (
    <button
      type="button"
      className={styles.banner}
      disabled={!onTap}
      data-key={viewKey}
      data-ripple={onTap && true}
      onClick={onTap}
    >
      <CloudDownloadIcon className={styles.icon} />
      <span className={styles.message}>
        {NetworkMessages.cloudRestoreResumeBanner(providerName(provider))}
        {detail && <span className={styles.detail}>{detail}</span>}
      </span>
      <span className={styles.action}>{NetworkMessages.continue}</span>
    </button>
  );
}
