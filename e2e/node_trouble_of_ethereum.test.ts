/*
 * Runs the shared node trouble test for Ethereum, adding an own node to the chain whose existing
 * node is the preset.
 */
import { EthereumNode } from '../practice/ethereum/ethereum_node';
import { startEthereum } from '../practice/ethereum/start_ethereum';
import { startServer } from '../practice/servers/start_server';
import { testNodeTrouble } from './driver/test_node_trouble';

testNodeTrouble('ethereum', async () => {
  const { chain, node, settings } = await startEthereum();
  return { own: await startServer(new EthereumNode(null, chain)), preset: node, settings };
});
