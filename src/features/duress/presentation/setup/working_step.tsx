/*
 * Shows that work is going on: `CreatingStep` lists the wallets with a mark at each, and
 * `WaitingStep` has just a circle for work that isn't counted. Neither starts or follows the work
 * itself; progress arrives as a new `created` from the parent.
 */
import { useEffect, useRef } from 'react';
import type { WalletRecord } from '#/core/registry/wallet_record';
import { CheckCircleFilledIcon } from '#/design_system/icons/icons';
import { StepFrame } from '#/design_system/steps/step_frame';
import styles from '#/design_system/steps/step_text.module.css';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { DuressMessages } from '#/l10n/duress_messages';
import { DuressWalletRow } from '../parts/duress_wallet_row';

interface CreatingStepProps {
  readonly wallets: readonly WalletRecord[];
  /** How many are done, from the first on. */
  readonly created: number;
}

/**
 * `created` is both a count and the index of the wallet in progress. With 2 of 4 done, rows 0 and
 * 1 have a check, row 2 has the circle and row 3 has an empty slot. At 4 no row has the circle.
 */
export function CreatingStep({ wallets, created }: CreatingStepProps) {
  return (
    <StepFrame title={DuressMessages.decoyWallets}>
      <h2 className={styles.headline}>{DuressMessages.creating}</h2>
      <p className={styles.text}>{DuressMessages.creatingBody}</p>
      <SettingsSection>
        {wallets.map(({ id, coin, displayName }, index) => (
          <DuressWalletRow
            key={id}
            coin={coin}
            title={displayName}
            subtitle={coin.displayName}
            viewKey={`duress_created_${index}`}
            trailing={
              <span className={styles.slot}>
                {index < created && <CheckCircleFilledIcon size={24} />}
                {index === created && <InProgress />}
              </span>
            }
          />
        ))}
      </SettingsSection>
    </StepFrame>
  );
}

/** Stays in sight while a long list is worked through. */
function InProgress() {
  const mark = useRef<HTMLSpanElement>(null);
  // Once per mount is enough: when `created` goes up, the circle is mounted anew in the next row
  // and scrolls there.
  useEffect(() => {
    mark.current?.scrollIntoView({ block: 'center', behavior: 'smooth' });
  }, []);
  return (
    <span ref={mark} className={styles.slot}>
      <ProgressCircle size={20} thickness={2.2} />
    </span>
  );
}

/** @param onBack Left out: what runs can't be stopped. */
export function WaitingStep({ onBack }: { onBack?: () => void }) {
  return (
    <StepFrame title={DuressMessages.duressMode} onBack={onBack}>
      <div className={styles.centred}>
        <ProgressCircle />
      </div>
    </StepFrame>
  );
}
