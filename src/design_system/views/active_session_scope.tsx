import { Fragment, type ReactNode } from 'react';
import type { PendingSwitch } from '#/core/session/pending_switch';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';
import { useListenable } from '#/toolkit/use_listenable';
import { NoWalletSelectedView } from './no_wallet_selected_view';

interface ActiveSessionScopeProps {
  /** Draws the open wallet's screen. */
  readonly builder: (walletId: string) => ReactNode;
  readonly noWalletBuilder?: () => ReactNode;
  /** Draws the wallet that is still being opened; without it that counts as no wallet. */
  readonly pendingBuilder?: (pendingSwitch: PendingSwitch) => ReactNode;
}

/** A screen of the open wallet. It begins anew with each session, so that nothing of one wallet reaches another. */
export function ActiveSessionScope({ builder, noWalletBuilder, pendingBuilder }: ActiveSessionScopeProps) {
  const session = sl.get(walletSessionManagerToken);
  const { walletId, generation } = useListenable(session, ({ walletId, generation }) => ({
    walletId,
    generation,
  }));
  const pendingSwitch = useListenable(session.pendingSwitch, ({ value }) => value);
  if (pendingSwitch && pendingSwitch.walletId !== walletId) {
    return pendingBuilder ? (
      <Fragment key={`pending ${pendingSwitch.walletId}`}>{pendingBuilder(pendingSwitch)}</Fragment>
    ) : (
      noWalletBuilder?.()
    );
  }
  if (walletId === null) {
    return noWalletBuilder ? noWalletBuilder() : <NoWalletSelectedView />;
  }
  return <Fragment key={`${generation} ${walletId}`}>{builder(walletId)}</Fragment>;
}
