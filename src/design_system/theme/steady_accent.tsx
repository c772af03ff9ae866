import { type ReactNode, useState } from 'react';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';
import { useListenable } from '#/toolkit/use_listenable';
import { coinAccent } from './coin_accent';

/** Keeps the colours of the open wallet while it is closed for work on the decoys. */
export function SteadyAccent({ children }: { children: ReactNode }) {
  const openCoin = useListenable(sl.get(walletSessionManagerToken), ({ wallet }) => wallet?.coin ?? null);
  const [coin, setCoin] = useState(openCoin);
  if (openCoin && openCoin !== coin) {
    setCoin(openCoin);
  }
  return <div style={{ ...coinAccent(coin), display: 'contents' }}>{children}</div>;
}
