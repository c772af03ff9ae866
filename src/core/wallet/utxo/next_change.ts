import { TransactionException } from '../../error/transaction_errors';
import type { AddressScript } from './address_script';
import type { UtxoAccount } from './utxo_account';

/** The first change address that neither the network nor a pending send has used. */
export function nextChange({ pendingSends, state }: UtxoAccount, coinName: string): AddressScript {
  const scripts = state.scripts.change;
  const awaited = new Set(
    [...pendingSends.values()].flatMap(({ outputs }) => outputs.map(({ script }) => script)),
  );
  const lastUsed = Math.max(
    state.lastUsedIndex('change'),
    scripts.findLastIndex(({ script }) => awaited.has(script)),
  );
  const next = scripts[lastUsed + 1];
  if (!next) {
    throw new TransactionException(`Every derived ${coinName} change address awaits a send`);
  }
  return next;
}
