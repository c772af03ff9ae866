import { delay } from '#/toolkit/timers';
import { AppLogger } from '../../utils/logger';
import { PhaseTimer } from '../../utils/phase_timer';
import type { EngineWallet } from './engine_wallet';
import { scanStartOfTip } from './scan_start_of_tip';

const label = 'pinScanStart';
const tries = 10;
const pauseMs = 300;
/** A node that hangs must not keep the wallet from the next one for longer. */
const limitMs = 10_000;

/** Lets a wallet that was just made here scan from the chain's tip, when a daemon tells it soon. */
export async function pinScanStart(engine: EngineWallet, now: Date): Promise<void> {
  const height = await readTip(engine);
  if (height === 0) {
    AppLogger.w('Monero new wallet: no daemon told its height; the scan start stays as it is');
    return;
  }
  const pin = scanStartOfTip(height, now);
  if (pin === null) {
    AppLogger.w(`Monero new wallet: the daemon's height ${height} can't be true; the scan start stays`);
    return;
  }
  await engine.use(label, async (api, wallet) => {
    await api.call('setRefreshFromBlockHeight', wallet, pin);
    await api.call('store', wallet);
  });
  AppLogger.i(`Monero new wallet: scan pinned to ${pin} (tip ${height} − 720 buffer)`);
}

async function readTip(engine: EngineWallet): Promise<number> {
  const timer = new PhaseTimer();
  for (let left = tries; left > 0 && timer.totalMs < limitMs; left--) {
    const height = await engine.use(label, (api, wallet) => api.call('daemonBlockChainHeight', wallet));
    if (height > 0) {
      return height;
    }
    await delay(pauseMs);
  }
  return 0;
}
