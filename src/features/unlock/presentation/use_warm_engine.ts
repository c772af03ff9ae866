import { useEffect } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import { warmUpChain } from '#/core/lifecycle/builders/build_ffi_wallet';
import { whenIdle } from '#/toolkit/when_idle';

/** Gets ready for a wallet of this coin while the PIN is typed. Null once it is being opened: it has its engine then. */
export function useWarmEngine(coin: CoinType | null): void {
  useEffect(() => {
    let isWanted = coin !== null;
    whenIdle(() => coin && isWanted && void warmUpChain(coin, () => isWanted));
    return () => {
      isWanted = false;
    };
  }, [coin]);
}
