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
      view_sec_key: toHex(view.secret),
    },
    wi_extended: {
      seed: await writeRecoveryPhrase(spend.secret, ''),
      spend_private_key: toHex(spend.secret),
      spend_public_key: toHex(spend.public),
      view_private_key: toHex(view.secret),
      view_public_key: toHex(view.public),
    },
  };
}

function toHex(bytes: Uint8Array): string {
  return Buffer.from(bytes).toString('hex');
}
