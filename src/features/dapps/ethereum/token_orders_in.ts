import { toEip55Address } from '#/core/address/codecs/to_eip55_address';
import type { Asset } from '#/core/assets/asset';
import { erc20AssetId } from '#/core/wallet/evm/erc20_asset_id';
import { parseQuantity } from '../frame/parse_quantity';
import type { EthTokenIntent } from './decode_eth_calldata';
import type { EthTypedDataSummary } from './eth_typed_data';
import { isEffectivelyUnlimitedAllowance } from './is_effectively_unlimited_allowance';
import { isAddressShaped } from './require_account';

/** A payment of a token, which whoever has the signature sends off. */
const payment = /^(?:Transfer|Receive)WithAuthorization$/;
const everything = 2n ** 256n - 1n;

/**
 * Which tokens others can take with a signature alone, as far as the usual names tell: each token has an allowance of its own,
 * "Permit2" one for several of them, and markets take what somebody offers, for however little. Those that the wallet knows
 * come first, because a page chooses their order.
 */
export function tokenOrdersIn(
  { fields, primaryType, verifyingContract }: EthTypedDataSummary,
  tokens: readonly Asset[],
): readonly EthTokenIntent[] {
  const values = new Map(fields);
  const amountAt = (path: string) =>
    values.get(path) === 'true' ? everything : parseQuantity(values.get(path));
  const isPayment = payment.test(primaryType);
  const isOffer = fields.some(([path]) => /(?:^|\.)offerer$/.test(path));
  const account = isOffer ? verifyingContract : values.get(isPayment ? 'to' : 'spender');
  if (!isAddressShaped(account)) {
    return [];
  }
  const own = [verifyingContract, amountAt('value') ?? amountAt('allowed')] as const;
  const place = isOffer ? /(^|\.)offer\[\d+\]\.token$/ : /\.token$/;
  const named = fields.flatMap(([path, token]) =>
    place.test(path)
      ? [[token, amountAt(path.replace(/token$/, isOffer ? 'startAmount' : 'amount'))] as const]
      : [],
  );
  const amounts = new Map<string, bigint>();
  for (const [contract, amount] of [own, ...named]) {
    if (isAddressShaped(contract) && amount !== null) {
      const to = toEip55Address(contract);
      amounts.set(to, (amounts.get(to) ?? 0n) + amount);
    }
  }
  const party = toEip55Address(account);
  const orders = [...amounts].map(([to, amount]): EthTokenIntent => {
    const token = tokens.find(({ id }) => id === erc20AssetId(to)) ?? null;
    const unlimited = isEffectivelyUnlimitedAllowance(amount);
    return isPayment
      ? { kind: 'tokenTransfer', to, recipient: party, amount, token }
      : { kind: 'tokenApprove', to, spender: party, allowance: amount, unlimited, token };
  });
  return [...orders.filter(({ token }) => token), ...orders.filter(({ token }) => !token)];
}
