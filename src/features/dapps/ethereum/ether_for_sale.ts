import { parseQuantity } from '../frame/parse_quantity';
import type { EthTypedDataSummary } from './eth_typed_data';

const payee = /(?:^|\.)consideration\[\d+\]\.recipient$/;
const seller = /(?:^|\.)offerer$/;

/**
 * What a market pays somebody at least for what they offer there. Null: not in ether, or there are several offers, of which
 * each can be taken alone.
 */
export function etherForSale(
  { fields }: Pick<EthTypedDataSummary, 'fields'>,
  account: string,
): bigint | null {
  const values = new Map(fields);
  const items = fields.flatMap(([path, recipient]) =>
    payee.test(path) && recipient.toLowerCase() === account.toLowerCase()
      ? [path.replace(/recipient$/, '')]
      : [],
  );
  const numberOf = (path: string) => parseQuantity(values.get(path)?.toLowerCase());
  if (
    fields.filter(([path]) => seller.test(path)).length !== 1 ||
    items.some((item) => numberOf(`${item}itemType`) !== 0n)
  ) {
    return null;
  }
  return items.reduce((sum, item) => {
    // It moves from one to the other while the offer stands.
    const [least = 0n] = ['startAmount', 'endAmount']
      .map((name) => numberOf(`${item}${name}`) ?? 0n)
      .sort((one, other) => (one < other ? -1 : 1));
    return sum + least;
  }, 0n);
}
