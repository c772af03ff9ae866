/*
 * Holds the sheet's content and, as a property of the component itself, the function that presents
 * it. The content can thus also be rendered alone, as the gallery does, while callers with a
 * router use show.
 */
import { AlertMessages } from '#/l10n/alert_messages';
import type { Router } from '#/toolkit/navigation/router';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import styles from './coming_soon_sheet.module.css';

/** Says that something is not offered yet. */
export function ComingSoonSheet() {
  return (
    <div className={styles.content}>
      <h2 className={styles.title}>{AlertMessages.comingSoonTitle}</h2>
      <p className={styles.message}>{AlertMessages.comingSoonBody}</p>
    </div>
  );
}

/** Resolves when the sheet closes. */
ComingSoonSheet.show = async (router: Router): Promise<void> => {
  await showSheet(router, () => <ComingSoonSheet />, {
    label: AlertMessages.comingSoonTitle,
    dragHandle: true,
  });
};
