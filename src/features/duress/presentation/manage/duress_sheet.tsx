import type { ReactNode } from 'react';
import { showCardSheet } from '#/design_system/surfaces/card_sheet';
import { DuressMessages } from '#/l10n/duress_messages';
import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';
import styles from './duress_sheet.module.css';

interface DuressSheetProps {
  readonly onCancel: () => void;
  readonly children: ReactNode;
}

/** What a sheet of the duress screens shows; it ends with a way out that chooses nothing. */
export function DuressSheet({ onCancel, children }: DuressSheetProps) {
  return (
    <div className={styles.sheet}>
      {children}
      <button type="button" className={styles.cancel} onClick={onCancel}>
        {DuressMessages.cancel}
      </button>
    </div>
  );
}

/** Resolves with what was chosen, or null. */
export function showDuressSheet<T>(
  router: Router,
  label: string,
  build: (route: Route<T>) => ReactNode,
): Promise<T | null> {
  return showCardSheet<T>(router, label, (route) => (
    <DuressSheet onCancel={() => route.close()}>{build(route)}</DuressSheet>
  ));
}
