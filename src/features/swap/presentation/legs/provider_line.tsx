import { ChevronRightIcon } from '#/design_system/icons/icons';
import { SwapMessages } from '#/l10n/swap_messages';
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
          · {SwapMessages.xSwapSummaryArrivalValue(etaMinutes)}
        </bdi>
      )}
      {count > 0 && (
        <bdi dir="ltr">
          · <b className={styles.count}>{SwapMessages.xSwapQuotes(count)}</b>
        </bdi>
      )}
      <ChevronRightIcon size={14} className={styles.count} />
    </button>
  );
}
