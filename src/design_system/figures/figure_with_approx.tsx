import styles from './figure_with_approx.module.css';

interface FigureWithApproxProps {
  readonly figure: string;
  /** Its approximate value in dollars. */
  readonly approx?: string | null;
}

/**
 * Two figures side by side where they fit, else one above the other. Both lie at the end of the width that they get:
 *
 *     <SendInfoRow label="Network fee">
 *       <FigureWithApprox figure="0.01 ZANO" approx="≈ $0.08" />
 *     </SendInfoRow>
 */
export function FigureWithApprox({ figure, approx }: FigureWithApproxProps) {
  const main = (
    <bdi dir="ltr" className={styles.figure} data-figure={figure}>
      {figure}
    </bdi>
  );
  if (!approx) {
    return main;
  }
  return (
    <span className={styles.figures}>
      {main}
      <bdi dir="ltr" className={styles.approx}>
        {approx}
      </bdi>
    </span>
  );
}
