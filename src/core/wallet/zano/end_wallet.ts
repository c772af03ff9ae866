import { AppLogger } from '../../utils/logger';
import { PhaseTimer } from '../../utils/phase_timer';
import type { WalletWorker } from './wallet_worker';
import type { ZanoSyncLoop } from './zano_sync_loop';

const pausedBudgetMs = 2_000;
const usualBudgetMs = 8_000;
const budgetUnderScanMs = 20_000;

/** "interrupt": a long scan is cut short, because another wallet is to open now. */
export type WalletEnding = 'close' | 'interrupt';

/** Takes the wallet out of the engine. */
export async function endWallet(
  worker: WalletWorker,
  sync: ZanoSyncLoop,
  ending: WalletEnding,
): Promise<void> {
  const timer = new PhaseTimer();
  let budgetNote = '';
  try {
    if (ending === 'interrupt') {
      AppLogger.i('ZanoFfiWallet: interrupting the restore scan for a wallet switch');
      await worker.interruptForSwitch();
      timer.lap('interrupt');
      return;
    }
    if (await sync.storeBeforeClose()) {
      timer.lap('store');
    }
    const budgetMs = closeBudget(sync);
    budgetNote = ` budget=${budgetMs}ms`;
    await worker.close({ budgetMs, isPaused: sync.isPaused });
    timer.lap('closeWallet');
  } finally {
    AppLogger.i(`perf.close.zano ${timer.summary()}${budgetNote}`);
  }
}

/** The engine ends the stretch that it is scanning before it closes. In the background there is no time for that. */
function closeBudget({ isPaused, isScanActive }: ZanoSyncLoop): number {
  if (isPaused) {
    return pausedBudgetMs;
  }
  return isScanActive ? budgetUnderScanMs : usualBudgetMs;
}
