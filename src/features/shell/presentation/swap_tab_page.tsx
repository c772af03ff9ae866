/*
 * Shows a plain page for the chosen mode while a wallet is open, and a hint to select one
 * otherwise. It follows the session's wallet id.
 */
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { NoWalletSelectedView } from '#/design_system/views/no_wallet_selected_view';
import { PlainPage } from '#/design_system/views/plain_page';
import { sl } from '#/toolkit/locator';
import { useListenable } from '#/toolkit/use_listenable';

export type SwapScreenMode = 'swap' | 'buy' | 'sell';

interface SwapTabPageProps {
  readonly mode: SwapScreenMode;
  /** What to preselect. */
  readonly asset: string | null;
}

/** The exchange for the open wallet; it begins anew with another one. */
export function SwapTabPage({ mode, asset }: SwapTabPageProps) {
  const walletId = useListenable(sl.get(walletSessionManagerToken), (session) => session.walletId);
  if (walletId === null) {
    return <NoWalletSelectedView />;
  }
  // The key makes React mount a new page when the id changes. The title is "swap" without an
  // asset, else the mode followed by the asset.
  return <PlainPage key={walletId} title={asset ? `${mode} ${asset}` : mode} />;
}
