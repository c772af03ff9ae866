import type { ReactNode } from 'react';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { StepNote } from '#/design_system/steps/step_note';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import styles from './password_frame.module.css';

interface PasswordFrameProps {
  readonly title: string;
  readonly subtitle?: string;
  /** Left out while it can't be left. */
  readonly onBack?: () => void;
  readonly error: string | null;
  readonly errorKey: string;
  readonly action: string;
  readonly actionKey: string;
  readonly isBusy: boolean;
  readonly onAction: () => void;
  /** The fields. */
  readonly children: ReactNode;
}

/** A page that asks for a password, and stays usable above the keyboard of a small phone. */
export function PasswordFrame({
  title,
  subtitle,
  onBack,
  error,
  errorKey,
  action,
  actionKey,
  isBusy,
  onAction,
  children,
}: PasswordFrameProps) {
  return (
    <ZareriScaffold title={title} subtitle={subtitle} onBack={onBack}>
      <div className={styles.page}>
        {/* Its name is said with the field that takes the keys. */}
        <section className={styles.fields} aria-label={title}>
          {children}
        </section>
        <div className={styles.actions}>
          {error !== null && (
            <div className={styles.error}>
              <StepNote text={error} tone="error" viewKey={errorKey} />
            </div>
          )}
          <ZareriCtaButton
            label={action}
            busy={isBusy}
            viewKey={actionKey}
            onPressed={isBusy ? undefined : onAction}
          />
        </div>
      </div>
    </ZareriScaffold>
  );
}
