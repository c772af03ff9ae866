import { IconButton } from '#/design_system/controls/icon_button';
import { InfoIcon } from '#/design_system/icons/icons';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { SwapRateType } from '../unified_swap_fields';
import styles from './swap_rate_type_control.module.css';

interface SwapRateTypeControlProps {
  readonly rateType: SwapRateType;
  /** Also called for the one that is chosen already. */
  readonly onChanged: (rateType: SwapRateType) => void;
  /** Explains both. Left out: there is no button for it. */
  readonly onInfo?: () => void;
}

const types = ['float', 'fixed'] as const;

/** A rate that follows the market, or one that is agreed on beforehand. */
export function SwapRateTypeControl({ rateType, onChanged, onInfo }: SwapRateTypeControlProps) {
  return (
    <div className={styles.control}>
      <div className={styles.segments}>
        {types.map((type) => (
          <button
            key={type}
            type="button"
            className={styles.segment}
            aria-pressed={type === rateType}
            data-key={`swap_rate_${type}`}
            onClick={() => onChanged(type)}
          >
            <span className={styles.label}>{SwapFormMessages[type]}</span>
          </button>
        ))}
      </div>
      {onInfo && (
        <IconButton
          label={SwapFormMessages.aboutRateTypes}
          icon={InfoIcon}
          size={18}
          className={styles.info}
          viewKey="swap_rate_info"
          onPressed={onInfo}
        />
      )}
    </div>
  );
}
