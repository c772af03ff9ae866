import { type ContractReader, keepsCollectibles } from '../tokens/contract_reader';
import { withTrueDecimals } from '../tokens/with_true_decimals';
import type { EthTxIntent } from './decode_eth_calldata';
import type { EthCall } from './eth_dapp_wallet';

/**
 * Null: nobody can tell. Markets take a collectible for handed over when its contract doesn't refuse, and that of wrapped ether
 * refuses nothing.
 */
export async function truePriceOf(
  price: EthTxIntent,
  { wallet }: EthCall,
  reader: ContractReader,
): Promise<EthTxIntent | null> {
  const { contract, standard } = price.kind === 'tokenTransfer' ? price : {};
  const [isPaid, known] = await Promise.all([
    !contract || !standard || keepsCollectibles(contract, standard, reader),
    withTrueDecimals(wallet, price),
  ]);
  return isPaid ? known : null;
}
