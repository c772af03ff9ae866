import { withTimeLimit } from '#/toolkit/timers';
import { engineNodeAddress } from '../../nodes/engine_node_address';
import { AppLogger } from '../../utils/logger';
import type { EngineWallet } from './engine_wallet';
import type { MoneroApi } from './monero_api';

const limitMs = 10_000;

/** Points the wallet at a daemon. An engine that takes too long goes on by itself. */
export async function bindDaemon(engine: EngineWallet, label: string, nodeUrl: string): Promise<void> {
  const address = engineNodeAddress(nodeUrl);
  const binding = engine.use(label, async (api, wallet) => {
    const isConnected = await bindDaemonPreservingScanStart(api, wallet, address);
    AppLogger.i(`Monero bound node "${address}" (connected=${isConnected})`);
  });
  await withTimeLimit(binding, limitMs, () =>
    AppLogger.w(`Monero node bind to "${address}" timed out; sync polls will surface connectivity`),
  );
}

/** The engine may move the scan start while it initialises. */
async function bindDaemonPreservingScanStart(
  api: MoneroApi,
  wallet: number,
  address: string,
): Promise<boolean> {
  const scanStart = await api.call('getRefreshFromBlockHeight', wallet);
  await api.call('init', wallet, address);
  if ((await api.call('getRefreshFromBlockHeight', wallet)) !== scanStart) {
    await api.call('setRefreshFromBlockHeight', wallet, scanStart);
  }
  return api.call('connectToDaemon', wallet);
}
