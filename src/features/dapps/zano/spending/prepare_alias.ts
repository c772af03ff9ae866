/*
 * Prepares the registration of an alias. The name is normalised and checked first, then a
 * registration of unclear outcome stops the request, and only after that are the gateway and the
 * alias service asked. The reward read there is shown in the sheet and stays in the closure of
 * `run`, which reads it again after the yes and registers only if it has not risen.
 */
import { normalizeAlias, validateAliasForRegistration } from '#/core/address/alias_format';
import { WalletClosedException } from '#/core/error/exceptions';
import {
  BroadcastUncertainFailure,
  OutdatedTransactionException,
  TransactionException,
} from '#/core/error/transaction_errors';
import { isJsonObject } from '#/core/utils/json_object';
import { AppLogger } from '#/core/utils/logger';
import { textOrEmpty } from '#/core/wallet/engine/engine_value';
import { CompanionRefusal } from '../companion_refusal';
import type { PrepareOrder, SpendingScene } from './companion_order';
import { zanoLine } from './zano_amounts';

const unusable = 'Alias already exists or incorrect';

export const prepareAlias: PrepareOrder = async (request, scene) => {
  const { aliases } = scene;
  // What is shown is what is registered.
  const alias = normalizeAlias(textOrEmpty(request.alias));
  if (!validateAliasForRegistration(alias).valid) {
    throw new CompanionRefusal(unusable);
  }
  if (aliases.unclearAlias !== null) {
    throw new CompanionRefusal(new BroadcastUncertainFailure('').localizedMessage());
  }
  const { fee, reward } = await priceOf(alias, scene);
  return {
    spending: { kind: 'alias', alias, price: zanoLine(reward), fee: zanoLine(fee) },
    async run() {
      // The chain sets it, and the sheet may have been open for long.
      const current = await aliases.getAliasReward(alias).catch((error) => {
        throw new TransactionException(`Nobody names the price of an alias any more: ${error}`);
      });
      // A fall is let through: with 100 shown, 90 goes on and 101 throws.
      if (current.reward > reward) {
        throw new OutdatedTransactionException('The price of the alias has risen');
      }
      // Asked after the await above, since the wallet can change while the reward is being read.
      // Keep it directly before the registration.
      if (!scene.isOpen()) {
        throw new WalletClosedException('Another wallet would pay for the alias');
      }
      return { tx_id: (await aliases.registerAlias(alias)).txId };
    },
    txId: ({ tx_id: txId }) => txId,
    failure: 'An error occurred while creating alias',
  };
};

/** Refuses when the alias is taken, the wallet has one, or nobody names the price. */
async function priceOf(alias: string, { address, aliases, gateway }: SpendingScene) {
  // A taken name, an address that has an alias and a failed lookup all fall through to the one
  // refusal below; only the failed lookup is logged.
  try {
    const details = await gateway.getAliasDetails(alias);
    const isTaken = isJsonObject(details) && textOrEmpty(details.address) !== '';
    if (!isTaken && (await gateway.getAliasByAddress(address)) === '') {
      return await aliases.getAliasReward(alias);
    }
  } catch (error) {
    AppLogger.w(`Companion CREATE_ALIAS lookup failed: ${error}`);
  }
  throw new CompanionRefusal(unusable);
}
