import { AssetRegistry } from '#/core/assets/asset_registry';
import { erc20ApproveCallData } from '#/core/wallet/accounts/erc20_call_data';
import { type ContractReader, keepsCollectibles } from './contract_reader';
import { amountMayBeNumber } from './may_name_collectible';
import { everything, waitsForSignature } from './token_call_of';
import {
  isTokenIntent,
  mainIntentOf,
  type TokenDoubts,
  type TokenIntent,
  type TransactionIntent,
} from './token_intent';

/** An account that nobody has. */
const nobody = '0x000000000000000000000000000000000000dead';
const smallestAllowance = erc20ApproveCallData(1n, nobody);

/**
 * What the rows can't tell. Nothing can go wrong with an allowance that is taken back. But to allow nothing of a collectible is to
 * give away the one with the number zero.
 */
export async function tokenDoubtsOf(intent: TokenIntent, reader: ContractReader): Promise<TokenDoubts> {
  const isAllowance = intent.kind === 'tokenApprove';
  if (isAllowance && intent.amount === 0n && !amountMayBeNumber(intent)) {
    return {};
  }
  const [{ isCollection, isToken }, isForPerson] = await Promise.all([
    AssetRegistry.verifiedAsset(intent.assetId)
      ? { isCollection: false, isToken: true }
      : kindOf(intent.contract, reader),
    isAllowance && !waitsForSignature(intent.spender) && reader.isStranger(intent.spender),
  ]);
  // A page can keep the node busy until nobody could tell.
  return {
    isOdd: intent.isOdd || !isToken || isForPerson === null,
    isForPerson: isForPerson === true,
    isCollection,
  };
}

/** Whoever may spend one collectible can't take the others. Where something has decimals, the number is an amount. */
export function withOwnNumber(intent: TokenIntent): TokenIntent {
  if (intent.kind !== 'tokenApprove' || !intent.isCollection || intent.adds || intent.number !== undefined) {
    return intent;
  }
  const { amount, token, decimals = token?.decimals } = intent;
  return amount !== everything && (decimals === null || decimals === 0)
    ? { ...intent, amount: 1n, number: amount, decimals: 0, unlimited: false }
    : intent;
}

export async function withDoubts<Intent extends TransactionIntent>(
  intent: Intent,
  reader: ContractReader,
): Promise<Intent | TokenIntent> {
  const asked: TransactionIntent = mainIntentOf(intent);
  if (!isTokenIntent(asked)) {
    return intent;
  }
  const doubted = withOwnNumber({ ...asked, ...(await tokenDoubtsOf(asked, reader)) });
  return intent.ofToken ? { ...intent, ofToken: doubted } : doubted;
}

/**
 * Some lenders are spoken to as tokens are. But there an allowance is for all that somebody has lent or pledged, so it can't be
 * for a single unit; and who pays more than they have lent borrows the rest.
 */
async function kindOf(contract: string, reader: ContractReader) {
  const [allowance, isCollection, hasAlike] = await Promise.all([
    reader.ask(contract, smallestAllowance),
    keepsCollectibles(contract, 'single', reader),
    keepsCollectibles(contract, 'alike', reader),
  ]);
  return { isCollection, isToken: allowance !== null || isCollection || hasAlike };
}
