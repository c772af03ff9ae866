import { onTestFinished } from 'vitest';
import { startServer } from '../servers/start_server';
import { TronChain } from './tron_chain';
import { TronNode } from './tron_node';

/** A chain with a node and an indexer, which end with the running test. `settings` lead the app to them. */
export async function startTron() {
  const chain = await TronChain.start();
  onTestFinished(() => chain.stop());
  const node = await startServer(new TronNode(null, chain));
  const history = await startServer(new TronNode(null, chain));
  const settings = { TRX_NODES: node.url, TRON_PAGE_NODE_URL: node.url, TRON_HISTORY_API_URL: history.url };
  return { chain, node, history, settings };
}
