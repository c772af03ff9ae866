/*
 * The section for direct deposit accounts, one record for each `zanoAddress`. Its check goes
 * through the flat fields first and then into the nested `addresses` and `fee`, with two helpers
 * that name the field they refuse.
 */
import type { JsonObject } from '../../../utils/json_object';
import { isJsonMap } from '../json/is_json_map';
import { numberIn } from '../json/json_numbers';
import type { RecordFields } from './record_fields';
import { SectionCodec } from './section_codec';

export const directDepositSection = new SectionCodec('direct_deposit', {
  fields: ['zanoAddress', 'enabled', 'userId', 'addresses', 'fee', 'minSwapUsd', 'updatedAt'],
  check(account) {
    if (account.requireString('zanoAddress') !== account.id) {
      account.refuse('record id must be the zanoAddress');
    }
    account.requireBool('enabled');
    account.requireString('userId', { allowEmpty: true });
    // The names in `addresses` are free, just their values are checked; an empty object passes.
    for (const [name, address] of Object.entries(objectIn(account, 'addresses'))) {
      if (typeof address !== 'string') {
        account.refuse(`addresses.${name} must be a string`);
      }
    }
    const fee = objectIn(account, 'fee');
    for (const name of ['basePercent', 'markupBps', 'floorUsd']) {
      requireNumber(account, fee[name], `fee.${name}`);
    }
    requireNumber(account, account.data.minSwapUsd, 'minSwapUsd');
    account.requireString('updatedAt', { allowEmpty: true });
  },
});

/**
 * A double is an object too in parsed JSON, and `isJsonMap` keeps it out.
 */
function objectIn(account: RecordFields, name: string): JsonObject {
  const value = account.data[name];
  return isJsonMap(value) ? value : account.refuse(`${name} must be an object`);
}

function requireNumber(account: RecordFields, value: unknown, name: string): void {
  // A fee of `20.0` is read as a `WholeDouble`, which a `typeof` test would refuse. Zero passes, a
  // missing field doesn't.
  if (numberIn(value) === null) {
    account.refuse(`${name} must be a number`);
  }
}
