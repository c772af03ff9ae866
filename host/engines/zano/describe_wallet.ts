/*
 * Builds the engine's description of a wallet. The balances come from a new look at its coins, the
 * rest from its keys. The result carries the recovery phrase and both secret keys in readable
 * form, so it must stay out of logs.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { describeBalances } from './describe_balances';
import type { PracticeWallet } from './practice_wallet';
import { writeRecoveryPhrase } from './recovery_phrase';

export async function describeWallet(wallet: PracticeWallet) {
  const { address, spend, view } = wallet.keys;
  const { coins } = await wallet.look();
  return {
    wi: {
      address,
      balances: describeBalances(coins),
      is_auditable: false,
      is_watch_only: false,
      view_sec_key: bytesToHex(view.secret),
    },
    wi_extended: {
      seed: await writeRecoveryPhrase(spend.secret, ''),
      spend_private_key: bytesToHex(spend.secret),
      spend_public_key: bytesToHex(spend.public),
      view_private_key: bytesToHex(view.secret),
      view_public_key: bytesToHex(view.public),
    },
  };
}
