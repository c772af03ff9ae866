import { useEffect, useEffectEvent } from 'react';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { ShellFrame } from '#/toolkit/navigation/route_definition';
import { useRoute } from '#/toolkit/navigation/use_route';
import { startTimer } from '#/toolkit/timers';
import type { ShellAccess } from '../domain/shell_access';

type Frame = Pick<ShellFrame, 'currentIndex' | 'select'>;

/** Leaves a branch that makes no sense any more when the wallet changes. Under another page nothing moves. */
export function useRescue(session: WalletSessionManager, access: ShellAccess, frame: Frame): void {
  const route = useRoute();
  const rescue = useEffectEvent(() => {
    const branch = access.rescueFrom(frame.currentIndex);
    if (branch !== null && route.isTop) {
      frame.select(branch);
    }
  });
  useEffect(() => {
    let cancelTimer = () => {};
    // Whoever changes the session often goes somewhere else right after it.
    const onChange = () => {
      cancelTimer();
      cancelTimer = startTimer(0, () => rescue());
    };
    const cancels = [session.addListener(onChange), session.pendingSwitch.addListener(onChange)];
    return () => {
      cancelTimer();
      for (const cancel of cancels) {
        cancel();
      }
    };
  }, [session]);
}
