/*
 * Replaces the amount of an approval that adds to an earlier one with the sum of both. Other
 * intents come back as they are, without a call to the wallet.
 */
import { decodeAbiUint } from '#/core/wallet/accounts/abi_answers';
import { trc20AllowanceData } from '#/core/wallet/tron/trc20_call_data';
import { isEffectivelyUnlimitedAllowance } from '../ethereum/is_effectively_unlimited_allowance';
import { askWallet } from '../frame/ask_wallet';
import type { TronCall } from './tron_dapp_wallet';
import type { TronTxIntent } from './tron_tx_intent';

/** What somebody may spend in all: a page can ask for a little more again and again. */
export async function withEarlierAllowance(call: TronCall, intent: TronTxIntent): Promise<TronTxIntent> {
  const ofToken = intent.kind === 'contractCall' ? intent.ofToken : intent;
  if (ofToken?.kind !== 'tokenApprove' || !ofToken.adds) {
    return intent;
  }
  const { contract, spender } = ofToken;
  const data = trc20AllowanceData(call.address, spender);
  const { resultHex } = await askWallet(call, (wallet) => wallet.callContract({ contract, data }));
  // An answer without a number counts as no earlier allowance. A call that fails rejects the whole
  // function instead.
  const amount = ofToken.amount + (decodeAbiUint(resultHex) ?? 0n);
  // Judged anew from the sum, which can be as good as unlimited when neither part is.
  const whole = { ...ofToken, amount, unlimited: isEffectivelyUnlimitedAllowance(amount) };
  return intent.kind === 'contractCall' ? { ...intent, ofToken: whole } : whole;
}
