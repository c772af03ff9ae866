/*
 * Shows one rate with the fees below it, all derived from the state on each render. A quoted rate
 * goes before the market rate, and a shimmer bar takes their place while a selected quote is being
 * renewed. The control for the rate type stands beside them and reports a choice through
 * `onRateTypeChanged`.
 */
import { InfoIcon } from '#/design_system/icons/icons';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapShimmerBar } from '../parts/swap_shimmer_bar';
import { bridgeFeeShareText, depositFeeText, marketRateText, quotedRateText } from '../rate/swap_rate_texts';
import { SwapRateTypeControl } from '../rate/swap_rate_type_control';
import type { SwapRateType } from '../unified_swap_fields';
import type { UnifiedSwapState } from '../unified_swap_state';
import styles from './rate_strip.module.css';

interface RateStripProps {
  readonly state: UnifiedSwapState;
  readonly onRateTypeChanged: (rateType: SwapRateType) => void;
}

/** At which rate, and what it costs besides. */
export function RateStrip({ state, onRateTypeChanged }: RateStripProps) {
  const { depositFeeIsHigh, quoting, rateType, selectedQuote, showsRateToggle } = state;
  // Without a selected quote a search doesn't count as loading, so the market rate can stay in
  // sight until the first quote is there.
  const isLoading = quoting && selectedQuote !== null;
  const quoted = isLoading ? null : quotedRateText(state);
  // `quoted` is kept apart from `rate` because the caption depends on it: a quoted rate stands
  // alone, a market rate gets a caption, and with neither the caption names the control.
  const rate = quoted ?? (isLoading ? null : marketRateText(state));
  // This comes before the fees are worked out, so they are left out too when there is no rate and
  // no control.
  if (!isLoading && rate === null && !showsRateToggle) {
    return null;
  }
  const bridgeFee = bridgeFeeShareText(selectedQuote?.bridgeFeeShare ?? null);
  const depositFee = depositFeeText(state);
  return (
    <div className={styles.strip}>
      <div className={styles.main}>
        {isLoading ? (
          <SwapShimmerBar width={120} height={12} radius={6} />
        ) : (
          <div className={styles.texts}>
            {quoted === null && (
              <span className={styles.caption}>
                {rate === null ? SwapFormMessages.rateType : SwapFormMessages.marketRate}
              </span>
            )}
            {rate !== null && (
              <span className={styles.rate} data-key="swap_rate_line">
                <ScaleDown>
                  <bdi>{rate}</bdi>
                </ScaleDown>
              </span>
            )}
          </div>
        )}
        {showsRateToggle && <SwapRateTypeControl rateType={rateType} onChanged={onRateTypeChanged} />}
      </div>
      {bridgeFee && (
        <FeeLine
          text={SwapFormMessages.xSwapBridgeFeeIncluded(bridgeFee)}
          isHigh
          viewKey="swap_bridge_fee_line"
        />
      )}
      {depositFee && <FeeLine text={depositFee} isHigh={depositFeeIsHigh} viewKey="swap_deposit_fee_line" />}
    </div>
  );
}

interface FeeLineProps {
  readonly text: string;
  readonly isHigh: boolean;
  readonly viewKey: string;
}

/**
 * `isHigh` only sets `data-high` for the styles. The bridge fee always passes true, the deposit
 * fee what the state says.
 */
function FeeLine({ text, isHigh, viewKey }: FeeLineProps) {
  return (
    <p className={styles.fee} data-high={isHigh} data-key={viewKey}>
      <InfoIcon size={14} />
      <span>{text}</span>
    </p>
  );
}
