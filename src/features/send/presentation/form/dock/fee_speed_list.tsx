/*
 * Draws one button for each fee speed, the slowest first, with its label, its rate and the time a
 * transfer then takes. The selection belongs to the parent: a tap only reports the speed through
 * onPick, and the check mark moves once selected changes. Without rates the arrival time stands
 * alone, since it follows from the coin and the speed.
 */
import type { CoinType } from '#/core/coins/coin_type';
import type { FeeRateEstimates } from '#/core/wallet/fee_rate_estimates';
import { CheckIcon } from '#/design_system/icons/icons';
import { sendFeeSpeedLabel } from '../../send_fee_texts';
import type { FeeSpeed } from '../../send_fields';
import { arrivalTexts } from './arrival_texts';
import { feeRateText } from './fee_rate_text';
import styles from './fee_speed_list.module.css';

interface FeeSpeedListProps {
  readonly coin: CoinType;
  /** Null until somebody could say. */
  readonly rates: FeeRateEstimates | null;
  readonly selected: FeeSpeed;
  readonly onPick: (speed: FeeSpeed) => void;
}

const speeds: readonly FeeSpeed[] = ['slow', 'normal', 'fast'];

export function FeeSpeedList({ coin, rates, selected, onPick }: FeeSpeedListProps) {
  // A bare array of buttons, so their arrangement is up to the parent.
  return speeds.map((speed) => (
    <button
      key={speed}
      type="button"
      className={styles.option}
      aria-pressed={speed === selected}
      data-key={`send_fee_${speed}`}
      data-ripple
      onClick={() => onPick(speed)}
    >
      <span className={styles.texts}>
        <strong className={styles.label}>{sendFeeSpeedLabel(speed)}</strong>
        <span className={styles.detail}>
          {rates && `${feeRateText(coin, rates[speed])} · `}
          {arrivalTexts(coin, speed).short}
        </span>
      </span>
      {speed === selected && <CheckIcon size={22} className={styles.check} />}
    </button>
  ));
}
