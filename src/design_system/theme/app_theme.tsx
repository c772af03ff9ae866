import type { ReactNode } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import styles from './app_theme.module.css';
import { coinAccent } from './coin_accent';

interface AppThemeProps {
  readonly coin: CoinType | null;
  readonly children: ReactNode;
}

/** Draws the whole app in the accent of a coin; when that changes, the old accent fades into the new one. */
export function AppTheme({ coin, children }: AppThemeProps) {
  return (
    <div className={styles.theme} style={coinAccent(coin)}>
      {children}
    </div>
  );
}
