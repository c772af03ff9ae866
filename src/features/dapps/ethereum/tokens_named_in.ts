import type { Asset } from '#/core/assets/asset';
import { erc20AssetId } from '#/core/wallet/evm/erc20_asset_id';
import type { EthTypedDataSummary } from './eth_typed_data';
import { isAddressShaped } from './require_account';

/** What pages call the contracts of tokens that the wallet doesn't know. */
const tokenField = /token|asset|currency|collection|contract/i;

export interface NamedToken {
  readonly id: string;
  /** Null for one that the wallet doesn't know. */
  readonly ticker: string | null;
}

/** Tokens of which a signature speaks that nobody can read. That only ever counts against it: a page chooses what it names. */
export function tokensNamedIn(
  { fields }: Pick<EthTypedDataSummary, 'fields'>,
  tokens: readonly Asset[],
): readonly NamedToken[] {
  const known = new Map(tokens.map(({ id, ticker }) => [id, ticker]));
  const named = new Map<string, NamedToken>();
  for (const [path, value] of fields) {
    const address = value.toLowerCase();
    const id = isAddressShaped(address) ? erc20AssetId(address) : '';
    const ticker = known.get(id) ?? null;
    if (id !== '' && (ticker !== null || tokenField.test(path))) {
      named.set(id, { id, ticker });
    }
  }
  return [...named.values()].sort(
    (one, other) => Number(other.ticker !== null) - Number(one.ticker !== null),
  );
}
