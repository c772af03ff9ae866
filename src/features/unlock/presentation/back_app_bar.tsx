/*
 * A header whose back button appears only while the current route can be popped; otherwise the bar
 * is drawn empty. A tap asks the router through `maybePop`, and since the button holds just an
 * icon, its spoken name comes from `KitMessages.back`.
 */
import { ChevronLeftIcon } from '#/design_system/icons/icons';
import { KitMessages } from '#/l10n/kit_messages';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import styles from './back_app_bar.module.css';

/** Nothing but the way back, where there is one, over whatever the page shows. */
export function BackAppBar() {
  const router = useRouter();
  const { canPop } = useRoute();
  return (
    <header className={styles.bar}>
      {canPop && (
        <button
          type="button"
          className={styles.back}
          aria-label={KitMessages.back}
          data-key="app_bar_back"
          data-ripple
          onClick={() => router.maybePop()}
        >
          <ChevronLeftIcon />
        </button>
      )}
    </header>
  );
}
