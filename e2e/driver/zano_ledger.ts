import { Ledger } from '../../host/engines/zano/ledger';
import { ledgerPath } from '../../host/engines/zano/ledger_path';
import { createAppPaths } from '../../host/storage/app_paths';
import type { App } from './app';

/** The chain of the Zano wallets on this phone. */
export function zanoLedgerOf({ dataFolder }: Pick<App, 'dataFolder'>): Ledger {
  return new Ledger(createAppPaths(dataFolder).resolve(ledgerPath));
}
