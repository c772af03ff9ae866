/*
 * Builds an account from a loosely shaped JSON record. Addresses and fee may sit in objects of
 * their own or directly in the record, and figures that are missing get the usual values.
 * Addresses are checked against the rules of their chain before they are let in, which is why the
 * reading is asynchronous.
 */
import { addressRules } from '#/core/address/address_rules';
import { CoinType } from '#/core/coins/coin_type';
import {
  DepositAddress,
  DirectDepositAccount,
  DirectDepositFee,
  usualMinSwapUsd,
} from '#/core/direct_deposit/direct_deposit_account';
import { DirectDepositAsset } from '#/core/direct_deposit/direct_deposit_asset';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { firstMember } from '#/core/wallet/engine/engine_value';
import { firstNumber, firstText } from './first_value';

/** Reads the partner's record of a user. `userId` is what was asked for, in case that the record doesn't say it. */
export async function extractAccount(record: JsonObject, userId = ''): Promise<DirectDepositAccount> {
  return new DirectDepositAccount({
    userId: `${firstMember(record, 'user_id', 'userId') ?? userId}`,
    addresses: await extractAddresses(record),
    fee: extractFee(record),
    minSwapUsd: rounded(firstNumber(record, 'min_swap_usd', 'minSwapUsd') ?? usualMinSwapUsd),
  });
}

/** Coins that are sent to anything else are lost, so each text has to be an address of its chain without a mistake. */
async function extractAddresses(record: JsonObject): Promise<readonly DepositAddress[]> {
  const searched = isJsonObject(record.addresses) ? record.addresses : record;
  // The checks run side by side, but Promise.all keeps the order of the assets, and so the order
  // of the addresses. A missing or wrong address becomes null and is dropped below without failing
  // the others.
  const found = DirectDepositAsset.values.map(async (asset) => {
    const address = addressFor(searched, asset.code)?.trim();
    return address && (await isAddress(address, asset)) ? new DepositAddress({ asset, address }) : null;
  });
  return (await Promise.all(found)).filter((address) => address !== null);
}

async function isAddress(text: string, { asset }: DirectDepositAsset): Promise<boolean> {
  // A chain without a known coin has no rules to check against, so its address is refused.
  const coin = CoinType.byName(asset.chain);
  return coin !== null && (await addressRules[coin.name]()).canonical(text) !== null;
}

function addressFor(addresses: JsonObject, code: string): string | null {
  const dashed = code.replaceAll('_', '-');
  // For a code A_B these are A_B, a_b, A-B and a-b. A key such as "A_b" still matches, once it is
  // in lower case.
  const keys = [code, code.toLowerCase(), dashed, dashed.toLowerCase()];
  for (const [key, value] of Object.entries(addresses)) {
    if (!keys.includes(key) && !keys.includes(key.toLowerCase())) {
      continue;
    }
    if (typeof value === 'string') {
      return value;
    }
    // The first match that is a text or an object ends the search, even if the object holds no
    // address.
    if (isJsonObject(value)) {
      return firstText(value, 'address', 'value');
    }
  }
  return null;
}

function extractFee(record: JsonObject): DirectDepositFee {
  const fee = isJsonObject(record.fee) ? record.fee : record;
  const { usual } = DirectDepositFee;
  return new DirectDepositFee({
    basePercent: firstNumber(fee, 'base_percent', 'basePercent') ?? usual.basePercent,
    markupBps: rounded(firstNumber(fee, 'markup_bps', 'markupBps') ?? usual.markupBps),
    floorUsd: firstNumber(fee, 'floor_usd', 'floorUsd') ?? usual.floorUsd,
  });
}

/** Halves go away from zero. */
function rounded(value: number): number {
  // A text such as "1e999" looks like a number but becomes Infinity, and stops the reading here.
  if (!Number.isFinite(value)) {
    throw new RangeError('A figure without end');
  }
  // Math.round alone would turn -2.5 into -2; without its sign it becomes 3, and then -3.
  return Math.sign(value) * Math.round(Math.abs(value));
}
