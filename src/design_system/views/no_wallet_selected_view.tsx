/*
 * Explains on a glass scaffold that no wallet is open and offers one way out: the action sends the
 * router to `/network`. It takes no props, so it can replace any wallet screen as it is.
 */
import { ViewMessages } from '#/l10n/view_messages';
import { useRouter } from '#/toolkit/navigation/use_router';
import { WalletIcon } from '../icons/icons';
import { GlassScaffold } from '../surfaces/glass_scaffold';
import { EmptyView } from './empty_view';

/** In the place of a wallet's screen while no wallet is open. */
export function NoWalletSelectedView() {
  const router = useRouter();
  return (
    <GlassScaffold safeArea>
      <EmptyView
        title={ViewMessages.noWalletTitle}
        icon={WalletIcon}
        message={ViewMessages.noWalletBody}
        actionLabel={ViewMessages.noWalletAction}
        onAction={() => router.go('/network')}
      />
    </GlassScaffold>
  );
}
