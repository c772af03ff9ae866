import { kAliasRegisterPattern } from '#/core/address/alias_format';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { EngineRefusal } from '../../engine_refusal';
import type { PracticeWallet } from '../practice_wallet';
import { textIn } from '../read_params';

/** Costs the network fee only: the price of an alias is known to the real chain's nodes alone. */
export async function draftAlias(wallet: PracticeWallet, params: JsonObject) {
  const entry = isJsonObject(params.al) ? params.al : {};
  const alias = textIn(entry, 'alias');
  if (!kAliasRegisterPattern.test(alias) || textIn(entry, 'address') !== wallet.keys.address) {
    throw new EngineRefusal('such an alias can not be registered');
  }
  return wallet.draft({ outputs: [], alias, fee: ZanoProtocol.feeAtomic });
}
