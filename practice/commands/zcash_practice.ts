import { parseZcashAddress } from '#/core/address/codecs/parse_zcash_address';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import { Ledger } from '../../host/engines/zcash/ledger';
import { ledgerPath } from '../../host/engines/zcash/ledger_path';
import { fundAddress, payAddress } from '../../host/engines/zcash/pay_address';
import { folderOfWallet } from './folder_of_wallet';
import type { PracticeChain, PracticeOrder } from './practice_chain';

/** Over the ledger that the practice engine of the app writes. */
export const zcashPractice: PracticeChain = {
  knows: (address) => parseZcashAddress(address) !== null,
  fund: (order) => run(fundAddress, order),
  pay: (order) => run(payAddress, order),
  async serve() {
    throw new EngineRefusal('Practice wallets of Zcash need no node: their engine plays it.');
  },
};

/** After the amount come "ZEC", "orchard" and a memo, each if it is wanted. */
async function run(pay: typeof payAddress, { address, amount, details }: PracticeOrder): Promise<string> {
  const words = [...details];
  const take = (word: string) => words[0]?.toLowerCase() === word && words.shift() !== undefined;
  take('zec');
  const intoOrchard = take('orchard');
  const receivers = Object.values(parseZcashAddress(address)?.receivers ?? {});
  const folder = await folderOfWallet(
    receivers.filter((receiver) => receiver !== null),
    { path: ledgerPath, open: (path) => new Ledger(path) },
  );
  await pay(folder, { address, amount, intoOrchard, memo: words.join(' ') });
  return 'ZEC';
}
