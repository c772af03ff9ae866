import { decodeAbiUint } from '#/core/wallet/accounts/abi_answers';
import { isEffectivelyUnlimitedAllowance } from './is_effectively_unlimited_allowance';
import { mainIntentOf, type TokenApproval, type TokenIntent, type TransactionIntent } from './token_intent';

/**
 * What somebody may spend in all: a page can ask for a little more again and again. `read` gives the contract's answer, which
 * is what they may spend already.
 */
export async function withEarlierAllowance<Intent extends TransactionIntent>(
  intent: Intent,
  read: (asked: TokenApproval) => Promise<string>,
): Promise<Intent | TokenIntent> {
  const asked: TransactionIntent = mainIntentOf(intent);
  if (!isApproval(asked) || !asked.adds) {
    return intent;
  }
  const amount = asked.amount + (decodeAbiUint(await read(asked)) ?? 0n);
  const whole = { ...asked, amount, unlimited: isEffectivelyUnlimitedAllowance(amount) };
  return intent.ofToken ? { ...intent, ofToken: whole } : whole;
}

function isApproval(intent: TransactionIntent): intent is TokenApproval {
  return intent.kind === 'tokenApprove';
}
