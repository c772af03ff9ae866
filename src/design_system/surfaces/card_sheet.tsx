import type { ReactNode } from 'react';
import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';
import type { SheetOptions } from '#/toolkit/overlays/sheet_options';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { tint } from '../theme/tint';
import styles from './card_sheet.module.css';

const fill = { background: tint(0xff14151f) };

/** A sheet that floats above the screen's lower edge: a card with its drag handle. */
export function CardSheet({ children }: { children: ReactNode }) {
  return (
    <div className={styles.card} style={fill}>
      {children}
    </div>
  );
}

/**
 * Resolves with what the sheet's route is closed with, or null when it is dismissed.
 *
 * @param label What a screen reader announces.
 */
export function showCardSheet<T>(
  router: Router,
  label: string,
  build: (route: Route<T>) => ReactNode,
  options: Pick<SheetOptions, 'opensByItself'> = {},
): Promise<T | null> {
  return showSheet<T>(router, (route) => <CardSheet>{build(route)}</CardSheet>, {
    ...options,
    label,
    transparent: true,
  });
}
