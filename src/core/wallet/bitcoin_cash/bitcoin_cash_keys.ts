import { p2pkh, Script } from '@scure/btc-signer';
import { signECDSA } from '@scure/btc-signer/utils.js';
import { encodeCashAddress } from '../../address/codecs/encode_cash_address';
import { bip39SeedOfTexts } from '../../bip39/bip39_seed';
import {
  type AccountPhrase,
  accountKeyOf,
  deriveScripts,
  firstAddressOf,
  type ScriptRange,
} from '../utxo/account_keys';
import type { AddressScript } from '../utxo/address_script';
import { type SendRequest, type SigningRules, signSend } from '../utxo/sign_send';
import type { BitcoinCashPath } from './bitcoin_cash_path';

/** All inputs and outputs are signed, in the way of Bitcoin Cash. */
const signsAll = 0x41;

const coinTypes = { standard: 145, preSplit: 0 } as const;

const rules: SigningRules<BitcoinCashPath> = {
  coinName: 'Bitcoin Cash',
  sequence: 0xffffffff,
  // Its wallets were made with phrases as they are, so addresses depend on it.
  seedOf: bip39SeedOfTexts,
  accountPath: (path) => `m/44'/${coinTypes[path]}'/0'`,
  lockOf: (_path, publicKey) => ({ script: p2pkh(publicKey).script }),
  // Three instructions and the length come before the key's hash.
  addressOf: ({ script }) => encodeCashAddress({ version: 0, hash: script.slice(3, 23) }),
  // The chain took over what Bitcoin's witnesses sign, and gave it a mark of its own.
  sign(transaction, place, { privateKey, publicKey }, digest) {
    const signature = Uint8Array.of(...signECDSA(digest(place, signsAll), privateKey, true), signsAll);
    transaction.updateInput(place, { finalScriptSig: Script.encode([signature, publicKey]) }, true);
  },
};

export const bitcoinCashAccountKey = (account: AccountPhrase<BitcoinCashPath>): Promise<string> =>
  accountKeyOf(rules, account);

export const deriveBitcoinCashScripts = (range: ScriptRange<BitcoinCashPath>): AddressScript[] =>
  deriveScripts(rules, range);

export const signBitcoinCashSend = (request: SendRequest<BitcoinCashPath>): Promise<string> =>
  signSend(rules, request);

export const bitcoinCashFirstAddress = (account: AccountPhrase<BitcoinCashPath>): Promise<string> =>
  firstAddressOf(rules, account);
