/*
 * Carries out practice commands for Zcash against the ledger in the data folder of the settings.
 * Funding and paying share one path, which reads the optional words, collects the receivers of the
 * address, finds the wallet folder by them and calls the engine function it was given. Serving a
 * node is refused.
 */
import { parseZcashAddress } from '#/core/address/codecs/parse_zcash_address';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import { Ledger } from '../../host/engines/zcash/ledger';
import { ledgerPath } from '../../host/engines/zcash/ledger_path';
import { fundAddress, payAddress } from '../../host/engines/zcash/pay_address';
import { readSettings } from '../../host/settings';
import { createAppPaths } from '../../host/storage/app_paths';
import { ZcashPayer } from '../zcash/zcash_payer';
import { folderOfWallet } from './folder_of_wallet';
import type { PracticeChain, PracticeOrder, PracticePayment } from './practice_chain';

/** Over the ledger that the practice engine of the app writes. */
export const zcashPractice: PracticeChain = {
  knows: (address) => parseZcashAddress(address) !== null,
  fund: (order) => run(fundAddress, order),
  pay: (order) => run(payAddress, order),
  received: (address) => new ZcashPayer(practiceLedger()).received(address),
  async serve() {
    throw new EngineRefusal('Practice wallets of Zcash need no node: their engine plays it.');
  },
};

function practiceLedger(): Ledger {
  return new Ledger(createAppPaths(readSettings(process.env).dataFolder).resolve(ledgerPath));
}

/** After the amount come "ZEC", "orchard" and a memo, each if it is wanted. */
async function run(
  pay: typeof payAddress,
  { address, amount, details }: PracticeOrder,
): Promise<PracticePayment> {
  // A copy, because `take` removes words while the order's own details stay as they were.
  const words = [...details];
  // Removes the first word only if it matches, in upper or lower case, and tells whether it did.
  const take = (word: string) => words[0]?.toLowerCase() === word && words.shift() !== undefined;
  // The order of the two calls fixes the order of the words: `ZEC orchard for lunch` pays into
  // Orchard with the memo "for lunch", while `orchard ZEC lunch` keeps "ZEC lunch" as its memo.
  take('zec');
  const intoOrchard = take('orchard');
  // One address can hold several receivers, so the wallet is searched for by each that is present.
  const receivers = Object.values(parseZcashAddress(address)?.receivers ?? {});
  const folder = await folderOfWallet(
    receivers.filter((receiver) => receiver !== null),
    { path: ledgerPath, open: (path) => new Ledger(path) },
  );
  return { ticker: 'ZEC', txId: await pay(folder, { address, amount, intoOrchard, memo: words.join(' ') }) };
}
