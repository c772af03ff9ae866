import styles from './dapp_amount.module.css';
import { showInvisible } from './show_invisible';

/** In characters. Only tokens that nobody knows have more. */
const longestLine = 28;

interface DappAmountProps {
  readonly figure: string;
  /** A stranger may have chosen it. */
  readonly ticker?: string | null;
}

/** First the figure, then the ticker, in whatever direction people read or the ticker is written. */
export function DappAmount({ figure, ticker = null }: DappAmountProps) {
  const length = figure.length + (ticker === null ? 0 : ticker.length + 1);
  return (
    <bdi dir="ltr" className={styles.amount} style={{ '--length': length }} data-long={length > longestLine}>
      {figure}
      {ticker !== null && (
        <>
          {' '}
          <bdi>{showInvisible(ticker)}</bdi>
        </>
      )}
    </bdi>
  );
}
