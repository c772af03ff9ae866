import type { Bip39Phrase } from '../../bip39/bip32_private_key';
import { EvmAccount } from './evm_account';
import { evmAccountKey } from './evm_account_key';

/** The account of a phrase with single spaces between its words. Slow: an open wallet has it from a background job. */
export async function evmAccountOf(phrase: Bip39Phrase): Promise<EvmAccount> {
  return new EvmAccount(await evmAccountKey(phrase));
}
