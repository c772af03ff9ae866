import { addressRules } from '#/core/address/address_rules';
import { sameAddress } from '#/core/address/same_address';
import type { CoinType } from '#/core/coins/coin_type';

/** Whether coins sent to one reach the other, however each is written. */
export async function sameDepositAddress(coin: CoinType, one: string, other: string): Promise<boolean> {
  return sameAddress(await addressRules[coin.name](), one.trim(), other.trim());
}
