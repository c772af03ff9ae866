import { existsSync } from 'node:fs';
import { EngineRefusal } from '../../host/engines/engine_refusal';
import { readSettings } from '../../host/settings';
import { createAppPaths } from '../../host/storage/app_paths';

interface WalletLedger {
  hasWallet(address: string): Promise<boolean>;
}

interface LedgerPlace {
  /** Of the ledger, as the engine names it. */
  readonly path: string;
  readonly open: (path: string) => WalletLedger;
}

/**
 * The folder of the app's data. Refuses when no wallet there has one of these addresses: the coins would lie where nobody
 * ever sees them.
 */
export async function folderOfWallet(
  addresses: readonly string[],
  { path: ledgerPath, open }: LedgerPlace,
): Promise<string> {
  const { dataFolder } = readSettings(process.env);
  const path = existsSync(dataFolder) ? createAppPaths(dataFolder).resolve(ledgerPath) : '';
  const ledger = existsSync(path) ? open(path) : null;
  for (const address of addresses) {
    if (await ledger?.hasWallet(address)) {
      return dataFolder;
    }
  }
  throw new EngineRefusal(`No wallet in ${dataFolder} has this address.
Does the app run with another folder? Then this needs the same RIVEVIR_DATA. Else open the wallet once, and try again.`);
}
