import styles from './swap_shimmer_bar.module.css';

interface SwapShimmerBarProps {
  readonly width: number;
  readonly height: number;
  readonly radius: number;
}

/** Stands in the place of something that is on its way. */
export function SwapShimmerBar({ width, height, radius }: SwapShimmerBarProps) {
  return <span className={styles.bar} style={{ width, height, borderRadius: radius }} />;
}
