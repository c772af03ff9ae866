/*
 * Draws one button that names the provider of the given quote, followed by the arrival time and
 * the number of quotes where there is something to tell. A null `etaMinutes` leaves the time out,
 * while 0 is still shown; a `count` of 0 leaves the number out. A tap anywhere on the line calls
 * `onTap`.
 */
import { ChevronRightIcon } from '#/design_system/icons/icons';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { ProviderQuote } from '../../domain/quotes/provider_quote';
import styles from './provider_line.module.css';

interface ProviderLineProps {
  readonly quote: ProviderQuote;
  /** How many can be chosen from. */
  readonly count: number;
  readonly onTap: () => void;
}

/** Who would make the swap, and the way to the others. */
export function ProviderLine({ quote, count, onTap }: ProviderLineProps) {
  const { etaMinutes, name } = quote;
  return (
    <button type="button" className={styles.line} data-key="swap_provider_line" onClick={onTap}>
      <bdi className={styles.name}>{name}</bdi>
      {etaMinutes !== null && (
        <bdi dir="ltr" className={styles.eta}>
          · {SwapFormMessages.xSwapSummaryArrivalValue(etaMinutes)}
        </bdi>
      )}
      {count > 0 && (
        <bdi dir="ltr">
          · <b className={styles.count}>{SwapFormMessages.xSwapQuotes(count)}</b>
        </bdi>
      )}
      <ChevronRightIcon size={14} className={styles.count} />
    </button>
  );
}
