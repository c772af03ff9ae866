import { bytesToHex } from '@noble/hashes/utils.js';
import { HDKey } from '@scure/bip32';
import { Validators } from '../../address/validators';
import { isValidBip39Mnemonic } from '../../bip39/is_valid_bip39_mnemonic';
import type { AddressScript, KeyChain } from './address_script';
import { electrumScriptHash } from './electrum_script_hash';

/** A chain's wallets differ in their path: which keys of the phrase they use, and how these become addresses. */
export interface AccountPhrase<Path extends string> {
  readonly mnemonic: string;
  readonly passphrase: string;
  readonly path: Path;
}

/** What locks a coin to a key. */
export interface KeyLock {
  readonly script: Uint8Array;
  /** For a script within a script. */
  readonly redeemScript?: Uint8Array;
}

/** How a chain makes keys of a phrase and addresses of keys. */
export interface KeyRules<Path extends string> {
  readonly seedOf: (phrase: string, passphrase: string) => Promise<Uint8Array>;
  /** In the notation of BIP32: "m/84'/0'/0'". */
  readonly accountPath: (path: Path) => string;
  readonly lockOf: (path: Path, publicKey: Uint8Array) => KeyLock;
  readonly addressOf: (lock: KeyLock) => string;
}

/** The scripts from one index on. */
export interface ScriptRange<Path extends string> {
  readonly accountKey: string;
  readonly path: Path;
  readonly chain: KeyChain;
  readonly start: number;
  readonly count: number;
}

/** The extended public key ("xpub…") that all addresses come from. It can't spend. */
export async function accountKeyOf<Path extends string>(
  rules: KeyRules<Path>,
  account: AccountPhrase<Path>,
): Promise<string> {
  return (await accountNode(rules, account)).publicExtendedKey;
}

/** Spends: it never leaves the job that signs. */
export async function accountNode<Path extends string>(
  { accountPath, seedOf }: KeyRules<Path>,
  { mnemonic, passphrase, path }: AccountPhrase<Path>,
): Promise<HDKey> {
  const phrase = Validators.seedWords(mnemonic).join(' ');
  if (!(await isValidBip39Mnemonic(phrase))) {
    throw new RangeError('not a BIP39 phrase');
  }
  return HDKey.fromMasterSeed(await seedOf(phrase, passphrase)).derive(accountPath(path));
}

export function chainNode(account: HDKey, chain: KeyChain): HDKey {
  return account.deriveChild(chain === 'receive' ? 0 : 1);
}

export function deriveScripts<Path extends string>(
  { addressOf, lockOf }: KeyRules<Path>,
  { accountKey, chain, count, path, start }: ScriptRange<Path>,
): AddressScript[] {
  const keys = chainNode(HDKey.fromExtendedKey(accountKey), chain);
  return Array.from({ length: count }, (_, offset) => {
    const index = start + offset;
    const lock = lockOf(path, publicKeyOf(keys.deriveChild(index)));
    return {
      chain,
      index,
      address: addressOf(lock),
      script: bytesToHex(lock.script),
      scriptHash: electrumScriptHash(lock.script),
    };
  });
}

/** The first address that others pay to. It tells whether a phrase is the one of a wallet. */
export async function firstAddressOf<Path extends string>(
  rules: KeyRules<Path>,
  account: AccountPhrase<Path>,
): Promise<string> {
  const { path } = account;
  const accountKey = await accountKeyOf(rules, account);
  const scripts = deriveScripts(rules, { accountKey, path, chain: 'receive', start: 0, count: 1 });
  return scripts.map(({ address }) => address).join();
}

export function publicKeyOf({ publicKey }: HDKey): Uint8Array {
  if (!publicKey) {
    throw new TypeError('a key without its public half');
  }
  return publicKey;
}
