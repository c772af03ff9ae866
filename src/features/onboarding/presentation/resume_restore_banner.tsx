import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { CloudDownloadIcon } from '#/design_system/icons/icons';
import { NetworkMessages } from '#/l10n/network_messages';
import { providerName } from './provider_name';
import styles from './resume_restore_banner.module.css';

interface ResumeRestoreBannerProps {
  readonly provider: CloudProvider | null;
  readonly onTap: () => void;
}

export function ResumeRestoreBanner({ provider, onTap }: ResumeRestoreBannerProps) {
  return (
    <button
      type="button"
      className={styles.banner}
      data-key="cloud_restore_resume_banner"
      data-ripple
      onClick={onTap}
    >
      <CloudDownloadIcon className={styles.icon} />
      <span className={styles.message}>
        {NetworkMessages.cloudRestoreResumeBanner(providerName(provider))}
      </span>
      <span className={styles.action}>{NetworkMessages.continue}</span>
    </button>
  );
}
