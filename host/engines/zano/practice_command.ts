import { readSettings } from '../../settings';
import { EngineRefusal } from './engine_refusal';
import { fundAddress } from './fund_address';

const usage = `This puts practice coins, which are worth nothing, into a Zano wallet of this computer:
  npm run practice -- fund <address> <amount> [<ticker>]`;

const [, , command, address, amount, ticker = 'ZANO'] = process.argv;
try {
  if (command !== 'fund' || !address || !amount) {
    throw new EngineRefusal(usage);
  }
  await fundAddress(readSettings(process.env).dataFolder, address, amount, ticker);
  console.info(`${amount} ${ticker} are in the wallet, for practice only.`);
} catch (error) {
  console.error(error instanceof EngineRefusal ? error.message : error);
  process.exitCode = 1;
}
