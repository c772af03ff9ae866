/*
 * Turns typed text into the description of one token. Text that is no address throws before a node
 * is asked, a failing lookup goes through naming with the phrases below, and an address without a
 * mint gives notAToken.
 */
import { isValidSolanaAddress } from '../../../address/codecs/is_valid_solana_address';
import { TransactionException } from '../../../error/transaction_errors';
import { notAToken, type TokenContractInfo } from '../../token_contract_info';
import { naming } from '../rpc/solana_node_errors';
import type { SolanaAccess } from '../solana_access';
import { describeMints } from './describe_mints';

const troubles = {
  unreachable: 'The Solana node did not answer: ',
  refused: 'The Solana node refused the lookup: ',
  wrongNetwork: 'The Solana node is on another network: ',
  malformed: 'The Solana node answered oddly: ',
};

/** For people who add a token by its address. */
export async function describeSolanaToken(access: SolanaAccess, text: string): Promise<TokenContractInfo> {
  const address = text.trim();
  if (!isValidSolanaAddress(address)) {
    throw new TransactionException('That is not a Solana address');
  }
  // The node is chosen inside the callback, so a failure to get one is handled like a failed
  // lookup.
  const found = await naming(troubles, async () => describeMints(await access.rpc(), [address]));
  return found.get(address) ?? notAToken;
}
