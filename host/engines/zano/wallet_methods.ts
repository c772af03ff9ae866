/*
 * Maps the method names that arrive by "invoke" to functions that take the open wallet, the params
 * and the time of asking. The larger ones come from other modules; those written out here read the
 * wallet's keys and assets, or change the wallet and then answer with a status.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { spendKeyIn } from '#/core/address/codecs/practice_zano_address';
import { keccak256 } from '#/core/crypto/keccak256';
import type { JsonObject } from '#/core/utils/json_object';
import { describeSwapProposal, generateSwapProposal } from './methods/ionic_swap';
import { paymentMethods } from './methods/payment_methods';
import { recentTransfers, recentTransfersByPaymentId } from './methods/recent_transfers';
import { describeAsset, globalWhitelist } from './practice_assets';
import type { PracticeWallet } from './practice_wallet';
import { assetIn, textIn } from './read_params';
import { writeRecoveryPhrase } from './recovery_phrase';

/** `askedAt`: before it had to wait for others. In milliseconds since 1970. */
type WalletMethod = (wallet: PracticeWallet, params: JsonObject, askedAt: number) => object | Promise<object>;

/** What the synchronous call "invoke" reaches. */
export const walletMethods: Readonly<Record<string, WalletMethod>> = {
  ...paymentMethods,
  get_recent_txs_and_info3: recentTransfersByPaymentId,
  get_recent_txs_and_info: recentTransfers,
  // An address counts as valid when a spend key can be read from it; the wallet itself plays no
  // part.
  validate_address: (_, params) => ({ valid: spendKeyIn(textIn(params, 'address')) !== null }),
  assets_whitelist_get: ({ assets }) => ({
    global_whitelist: globalWhitelist.map(describeAsset),
    local_whitelist: assets.map(describeAsset),
    own_assets: [],
  }),
  // The answer waits for the wallet, so a failure to add the asset rejects the call and no "OK"
  // goes out.
  async assets_whitelist_add(wallet, params) {
    const { id } = assetIn(params);
    await wallet.addAsset(id);
    return { status: 'OK', asset_descriptor: describeAsset(id) };
  },
  async store(wallet) {
    await wallet.save();
    return { status: 'OK' };
  },
  // The spend secret is enough here, since walletKeysOf derives the view pair from it.
  get_restore_info: async ({ keys }, params) => ({
    seed: await writeRecoveryPhrase(keys.spend.secret, textIn(params, 'seed_password')),
  }),
  ionic_swap_generate_proposal: generateSwapProposal,
  ionic_swap_get_proposal_info: describeSwapProposal,
  sign_message({ keys: { spend } }, params) {
    // Of the hash, so that no page can have a swap offer signed as a message.
    const hash = keccak256(Buffer.from(textIn(params, 'buff'), 'base64'));
    // Whoever checks `sig` against `pkey` must first decode the base64 text and hash the bytes the
    // same way.
    return { sig: bytesToHex(ed25519.sign(hash, spend.secret)), pkey: bytesToHex(spend.public) };
  },
};
