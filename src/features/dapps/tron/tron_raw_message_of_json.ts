/*
 * Turns the loose JSON of a transaction into the typed message and throws where the shape doesn't
 * fit. `tronRawMessageOfJson` reads the fields of the whole and hands the single contract to
 * `contractOf`, which settles its type before `bodyOf` reads the fields that belong to this type.
 * `objectIn` guards each step down into a nested object. Fields that no function here reads are
 * dropped without a word.
 */
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { FormatException } from '#/toolkit/format_exception';
import {
  isTronContractType,
  type TronContractBody,
  tronContractNumber,
  tronTypeUrl,
} from './tron_contract_body';
import {
  addressBytes,
  hexBytes,
  isHexBytes,
  optionalHex,
  optionalInteger,
  optionalText,
  optionalUtf8,
  requiredInteger,
} from './tron_json_values';
import type { TronRawContract, TronRawMessage } from './tron_raw_message';

/**
 * The transaction that a page's "raw_data" describes. With `isVisible` its texts aren't in hexadecimal. Throws a
 * `FormatException` when it describes none.
 */
export function tronRawMessageOfJson(json: JsonObject, isVisible: boolean): TronRawMessage {
  const { auths = [], contract } = json;
  // Missing `auths` count as empty, but a filled list is refused: the message is built with an
  // empty one and would lose the entries. Only `contract[0]` is read below, so a second contract
  // must not get past this.
  if (!Array.isArray(auths) || auths.length > 0 || !Array.isArray(contract) || contract.length !== 1) {
    throw new FormatException('not one contract');
  }
  // `isVisible` has no say in how the memo is read; its own form decides. A plain word that passes
  // `isHexBytes` is therefore read as bytes.
  const memo = optionalText(json.data);
  return {
    refBlockBytes: hexBytes(json.ref_block_bytes),
    refBlockNum: optionalInteger(json.ref_block_num),
    refBlockHash: hexBytes(json.ref_block_hash),
    expiration: requiredInteger(json.expiration),
    auths: [],
    data: isHexBytes(memo) ? optionalHex(memo) : optionalUtf8(memo),
    contracts: [contractOf(objectIn(contract[0]), isVisible)],
    scripts: optionalHex(json.scripts),
    timestamp: requiredInteger(json.timestamp),
    feeLimit: optionalInteger(json.fee_limit),
  };
}

function contractOf(contract: JsonObject, isVisible: boolean): TronRawContract {
  const { type } = contract;
  if (!isTronContractType(type)) {
    throw new FormatException('a contract of another type');
  }
  const parameter = objectIn(contract.parameter);
  // With `||` a blank `type_url` also gives way to the one made from the type. With `??` the
  // second spelling of a key counts only where the first is missing or null.
  return {
    type: tronContractNumber(type),
    typeUrl: optionalText(parameter.type_url) || tronTypeUrl(type),
    body: bodyOf(type, objectIn(parameter.value), isVisible),
    provider: optionalUtf8(contract.provider),
    name: optionalUtf8(contract.ContractName ?? contract.contract_name),
    permissionId: optionalInteger(contract.Permission_id ?? contract.permission_id),
  };
}

function bodyOf(type: TronContractBody['type'], value: JsonObject, isVisible: boolean): TronContractBody {
  const owner = addressBytes(value.owner_address);
  if (type === 'TriggerSmartContract') {
    return {
      type,
      owner,
      contract: addressBytes(value.contract_address),
      callValue: optionalInteger(value.call_value),
      data: optionalHex(value.data),
      callTokenValue: optionalInteger(value.call_token_value),
      tokenId: optionalInteger(value.token_id),
    };
  }
  // Both kinds of transfer must name an amount, while a contract call may leave its values out.
  const transfer = { owner, to: addressBytes(value.to_address), amount: requiredInteger(value.amount) };
  return type === 'TransferContract'
    ? { type, ...transfer }
    : {
        type,
        ...transfer,
        assetName: isVisible ? optionalUtf8(value.asset_name) : hexBytes(value.asset_name),
      };
}

function objectIn(value: unknown): JsonObject {
  if (!isJsonObject(value)) {
    throw new FormatException('not an object');
  }
  return value;
}
