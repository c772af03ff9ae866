import { p2pkh, Script, type Transaction } from '@scure/btc-signer';
import { signECDSA } from '@scure/btc-signer/utils.js';
import { bip39SeedOfTexts } from '../../bip39/bip39_seed';
import {
  type AccountPhrase,
  accountKeyOf,
  deriveScripts,
  firstAddressOf,
  type ScriptRange,
} from '../utxo/account_keys';
import type { AddressScript } from '../utxo/address_script';
import { type SendRequest, type SigningInput, type SigningRules, signSend } from '../utxo/sign_send';
import type { BitcoinCashPath } from './bitcoin_cash_path';
import { encodeCashAddress } from './encode_cash_address';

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
  sign: signInputs,
};

export const bitcoinCashAccountKey = (account: AccountPhrase<BitcoinCashPath>): Promise<string> =>
  accountKeyOf(rules, account);

export const deriveBitcoinCashScripts = (range: ScriptRange<BitcoinCashPath>): AddressScript[] =>
  deriveScripts(rules, range);

export const signBitcoinCashSend = (request: SendRequest<BitcoinCashPath>): Promise<string> =>
  signSend(rules, request);

export const bitcoinCashFirstAddress = (account: AccountPhrase<BitcoinCashPath>): Promise<string> =>
  firstAddressOf(rules, account);

/** The chain took over the digests of Bitcoin's witnesses and gave them a mark of their own. */
function signInputs(transaction: Transaction, inputs: readonly SigningInput[]): void {
  const unlocking = inputs.map(({ lock, privateKey, publicKey, value }, place) => {
    const digest = transaction.preimageWitnessV0(place, lock.script, signsAll, value);
    return Script.encode([Uint8Array.of(...signECDSA(digest, privateKey, true), signsAll), publicKey]);
  });
  for (const [place, finalScriptSig] of unlocking.entries()) {
    transaction.updateInput(place, { finalScriptSig }, true);
  }
}
