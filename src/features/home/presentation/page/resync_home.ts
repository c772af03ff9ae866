import { startTimer } from '#/toolkit/timers';
import type { WalletHomeBloc } from '../wallet_home_bloc';
import { WalletHomeResyncRequested } from '../wallet_home_event';

const longestWaitMs = 20_000;

/** Has the wallet synced and read anew, unless that happens already. Resolves at its end, or when it takes too long. */
export function resyncHome(home: WalletHomeBloc): Promise<void> {
  return new Promise((resolve) => {
    let hasBegun = home.state.isRefreshing;
    const end = () => {
      cancelTimer();
      cancel();
      resolve();
    };
    const cancelTimer = startTimer(longestWaitMs, end);
    const cancel = home.stream.listen(({ isRefreshing }) => {
      if (hasBegun && !isRefreshing) {
        end();
      }
      hasBegun ||= isRefreshing;
    }, end);
    if (!hasBegun) {
      home.add(new WalletHomeResyncRequested());
    }
  });
}
