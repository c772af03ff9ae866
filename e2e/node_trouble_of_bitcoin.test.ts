/*
 * Runs the shared node trouble test for Bitcoin with two servers on one local chain, of which only
 * the preset is named in the settings.
 */
import { ElectrumServer } from '../practice/bitcoin/electrum_server';
import { LocalChain } from '../practice/bitcoin/local_chain/local_chain';
import { startServer } from '../practice/servers/start_server';
import { testNodeTrouble } from './driver/test_node_trouble';

testNodeTrouble('bitcoin', async () => {
  const chain = new LocalChain();
  const own = await startServer(new ElectrumServer(chain));
  const preset = await startServer(new ElectrumServer(chain));
  return { own, preset, settings: { BTC_NODES: preset.url } };
});
