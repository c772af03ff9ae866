/*
 * Runs one practice command from the command line: funding a wallet, paying it as a stranger or
 * serving a node. Missing or unknown arguments end in the usage text.
 */
import { readSettings } from '../../settings';
import { EngineRefusal } from './engine_refusal';
import { fundAddress } from './fund_address';
import { payAddress } from './pay_address';
import { servePracticeNode } from './serve_practice_node';

const usage = `This puts practice coins, which are worth nothing, into a Zano wallet of this computer:
  npm run practice -- fund <address> <amount> [<ticker>]
This pays the wallet as a stranger would. The next blocks, one a minute, confirm the payment:
  npm run practice -- pay <address> <amount> [<ticker>] [<comment>]
This is a Zano node for the app, which knows the aliases of practice wallets:
  npm run practice -- node [<port>]`;

/**
 * The first two entries are the runtime and the script. For `node`, the place of the address holds
 * the port.
 */
const [, , command, address, amount, ticker = 'ZANO', ...words] = process.argv;
try {
  const { dataFolder } = readSettings(process.env);
  if (command === 'node') {
    await servePracticeNode(dataFolder, address);
  } else if (!address || !amount) {
    throw new EngineRefusal(usage);
  } else if (command === 'fund') {
    await fundAddress(dataFolder, address, amount, ticker);
    console.info(`${amount} ${ticker} are in the wallet, for practice only.`);
  } else if (command === 'pay') {
    // The remaining words are joined, so a comment needs no quotes, but the ticker has to come
    // before it.
    await payAddress(dataFolder, { address, amount, ticker, comment: words.join(' ') });
    console.info(`${amount} ${ticker} are on their way to the wallet, for practice only.`);
  } else {
    throw new EngineRefusal(usage);
  }
} catch (error) {
  console.error(error instanceof EngineRefusal ? error.message : error);
  // Setting the code instead of exiting lets pending output be written.
  process.exitCode = 1;
}
