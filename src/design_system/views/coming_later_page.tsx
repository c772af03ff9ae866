/*
 * Shows an hourglass, a title, a message and a single button that leads away. The button closes
 * the page where its route can be popped and otherwise goes to "/", so a page without one before
 * it is no dead end.
 */
import { KitMessages } from '#/l10n/kit_messages';
import { ViewMessages } from '#/l10n/view_messages';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { HourglassIcon } from '../icons/first_icons';
import { GlassScaffold } from '../surfaces/glass_scaffold';
import { EmptyView } from './empty_view';

/** In the place of a page that isn't there yet. */
export function ComingLaterPage() {
  const router = useRouter();
  // Hooks have to run while rendering, so both are fetched here and used only in the tap.
  const route = useRoute();
  return (
    <GlassScaffold safeArea>
      <EmptyView
        icon={HourglassIcon}
        title={ViewMessages.comingLaterTitle}
        message={ViewMessages.comingLaterBody}
        actionLabel={KitMessages.back}
        onAction={() => (route.canPop ? route.close() : router.go('/'))}
      />
    </GlassScaffold>
  );
}
