/*
 * Turns an approval that adds to an allowance into one that states the sum, by asking the token
 * what the spender may take already. Other intents come back as they are, without a question to
 * the node.
 */
import { decodeAbiUint } from '#/core/wallet/accounts/abi_answers';
import { erc20AllowanceCallData } from '#/core/wallet/accounts/erc20_call_data';
import { askWallet } from '../frame/ask_wallet';
import type { EthTxIntent } from './decode_eth_calldata';
import type { EthCall } from './eth_dapp_wallet';
import { ethNodeErrorOf } from './eth_node_error_of';
import { isEffectivelyUnlimitedAllowance } from './is_effectively_unlimited_allowance';

/** What somebody may spend in all: a page can ask for a little more again and again. */
export async function withEarlierAllowance(call: EthCall, intent: EthTxIntent): Promise<EthTxIntent> {
  const ofToken = intent.kind === 'contractCall' ? intent.ofToken : intent;
  if (ofToken?.kind !== 'tokenApprove' || !ofToken.adds) {
    return intent;
  }
  const { spender, to } = ofToken;
  const data = erc20AllowanceCallData(call.address, spender);
  const answer = await askWallet(
    call,
    (wallet) => wallet.rpcCall('eth_call', [{ to, data }, 'latest']),
    ethNodeErrorOf,
  );
  const allowance = ofToken.allowance + (decodeAbiUint(String(answer)) ?? 0n);
  // With 100 allowed earlier and 50 added, the sum is 150. It can count as unlimited where the
  // added part alone doesn't, so that is judged anew.
  const whole = { ...ofToken, allowance, unlimited: isEffectivelyUnlimitedAllowance(allowance) };
  return intent.kind === 'contractCall' ? { ...intent, ofToken: whole } : whole;
}
