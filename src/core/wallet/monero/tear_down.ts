import { withTimeLimit } from '#/toolkit/timers';
import { AppLogger } from '../../utils/logger';
import { PhaseTimer } from '../../utils/phase_timer';
import type { RunningCalls } from '../engine/running_calls';
import type { MoneroApi } from './monero_api';

/** After that the engine is ended as it is, so that the wallet can be opened again. */
const limitMs = 30_000;

export interface OpenWallet {
  readonly api: MoneroApi;
  readonly handle: number;
}

/** Saves and closes a wallet when the work on it has ended, and ends its engine. Never rejects. */
export async function tearDown(wallet: OpenWallet, running: RunningCalls): Promise<void> {
  try {
    await withTimeLimit(closeInEngine(wallet, running), limitMs, () =>
      AppLogger.w('Monero close: the engine does not let go of the wallet; ending it'),
    );
  } catch (error) {
    AppLogger.w(`Monero close failed (${error}); ending the engine`);
  }
  await wallet.api.stop().catch((error) => AppLogger.w(`Monero engine could not be stopped (${error})`));
}

async function closeInEngine({ api, handle }: OpenWallet, running: RunningCalls): Promise<void> {
  const timer = new PhaseTimer();
  await api.call('stop', handle);
  timer.lap('stop');
  if (running.count > 0) {
    AppLogger.i(
      `Monero close: waiting for ${running.count} native call(s) still running before freeing the wallet`,
    );
    await running.allEnded();
  }
  timer.lap('drain');
  await api.call('pauseRefresh', handle);
  timer.lap('pause');
  if (!(await api.call('store', handle))) {
    AppLogger.w('Monero close: the engine did not store the wallet');
  }
  timer.lap('store');
  await api.call('closeWallet', handle);
  timer.lap('closeWallet');
  AppLogger.i(`perf.close.monero ${timer.summary()}`);
}
