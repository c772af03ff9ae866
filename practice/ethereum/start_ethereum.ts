import { onTestFinished } from 'vitest';
import { startServer } from '../servers/start_server';
import { EthereumChain } from './ethereum_chain';
import { EthereumNode } from './ethereum_node';

/** A chain with a node and an indexer, which end with the running test. `settings` lead the app to them. */
export async function startEthereum() {
  const chain = await EthereumChain.start();
  onTestFinished(() => chain.stop());
  const node = await startServer(new EthereumNode(null, chain));
  const history = await startServer(new EthereumNode(null, chain));
  return { chain, node, history, settings: { ETH_NODES: node.url, ETH_HISTORY_API_URL: history.url } };
}
