import { useState } from 'react';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';
import { useListenable } from '#/toolkit/use_listenable';

export interface HiddenAmounts {
  /** The user has hidden the amounts. */
  readonly hidden: boolean;
  readonly toggleHidden: () => void;
}

/**
 * Keeps the amounts of a wallet hidden when it reopens by itself, as it does after the end of its engine. Another wallet
 * begins with its amounts shown.
 */
export function useHiddenAmounts(): HiddenAmounts {
  const session = sl.get(walletSessionManagerToken);
  const openId = useListenable(session, ({ walletId }) => walletId);
  const pendingId = useListenable(session.pendingSwitch, ({ value }) => value?.walletId ?? null);
  const shownId = pendingId ?? openId;
  const [hiddenId, setHiddenId] = useState<string | null>(null);
  if (hiddenId !== null && shownId !== null && hiddenId !== shownId) {
    setHiddenId(null);
  }
  const hidden = hiddenId !== null;
  return { hidden, toggleHidden: () => setHiddenId(hidden ? null : shownId) };
}
