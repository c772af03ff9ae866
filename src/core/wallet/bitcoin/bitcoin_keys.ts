/*
 * Derives account keys, scripts and addresses, and signs sends, by giving the shared UTXO code
 * Bitcoin's own rules. Each exported function passes those rules on with its argument. The phrase
 * is normalised for the first address alone; the other functions take it as they get it.
 */
import { Address, OutScript, p2pkh, p2sh, p2wpkh } from '@scure/btc-signer';
import { signECDSA } from '@scure/btc-signer/utils.js';
import { bip39Seed } from '../../bip39/bip39_seed';
import { normaliseMnemonic } from '../../bip39/normalise_mnemonic';
import {
  type AccountPhrase,
  accountKeyOf,
  deriveScripts,
  firstAddressOf,
  type KeyLock,
  type ScriptRange,
} from '../utxo/account_keys';
import type { AddressScript } from '../utxo/address_script';
import { type SendRequest, type SigningRules, signSend } from '../utxo/sign_send';
import type { BitcoinScriptType } from './bitcoin_script_type';

/** All inputs and outputs are signed. */
const signsAll = 0x01;

const purposes = { bip84: 84, bip49: 49, bip44: 44 } as const;

/**
 * The output script that each type puts on a public key. Only the nested type also yields a
 * redeemScript, the inner SegWit script, which has to be shown when the coin is spent.
 */
const locks: Record<BitcoinScriptType, (publicKey: Uint8Array) => KeyLock> = {
  bip84: (publicKey) => p2wpkh(publicKey),
  bip49: (publicKey) => p2sh(p2wpkh(publicKey)),
  bip44: (publicKey) => p2pkh(publicKey),
};

const rules: SigningRules<BitcoinScriptType> = {
  coinName: 'Bitcoin',
  // Says that a higher fee may replace it (BIP125).
  sequence: 0xfffffffd,
  seedOf: bip39Seed,
  // For bip49 this gives m/49'/0'/0', so each script type has an account key of its own from the
  // same seed.
  accountPath: (type) => `m/${purposes[type]}'/0'/0'`,
  lockOf: (type, publicKey) => {
    const { redeemScript, script } = locks[type](publicKey);
    return redeemScript ? { script, redeemScript } : { script };
  },
  addressOf: ({ script }) => Address().encode(OutScript.decode(script)),
  sign(transaction, place, { lock, privateKey, publicKey }, digest) {
    // The script itself decides how to sign: "pkh" is the bip44 type, while bip84 and bip49 both
    // sign the SegWit digest.
    const { type } = OutScript.decode(lock.script);
    if (type === 'pkh') {
      transaction.signIdx(privateKey, place); // It signs the whole transaction anew for each input.
    } else {
      // The hash type goes into the digest and again behind the signature. The last argument asks
      // for a low R, which keeps the signature within 70 bytes, 71 with the hash type. With 33
      // bytes of key, two lengths and the item count that makes the 107 witness bytes that
      // bitcoinChain reckons with.
      const signature = Uint8Array.of(...signECDSA(digest(place, signsAll), privateKey, true), signsAll);
      transaction.updateInput(place, { partialSig: [[publicKey, signature]] }, true);
    }
    // Builds the final witness or input script from the signature, so it has to come after either
    // branch.
    transaction.finalizeIdx(place);
  },
};

export const bitcoinAccountKey = (account: AccountPhrase<BitcoinScriptType>): Promise<string> =>
  accountKeyOf(rules, account);

export const deriveBitcoinScripts = (range: ScriptRange<BitcoinScriptType>): AddressScript[] =>
  deriveScripts(rules, range);

export const signBitcoinSend = (request: SendRequest<BitcoinScriptType>): Promise<string> =>
  signSend(rules, request);

/** Of a phrase as people type it. */
export const bitcoinFirstAddress = (account: AccountPhrase<BitcoinScriptType>): Promise<string> =>
  firstAddressOf(rules, { ...account, mnemonic: normaliseMnemonic(account.mnemonic) });
