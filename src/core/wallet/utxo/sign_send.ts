import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import type { HDKey } from '@scure/bip32';
import { Transaction } from '@scure/btc-signer';
import { TransactionException } from '../../error/transaction_errors';
import {
  type AccountPhrase,
  accountNode,
  chainNode,
  type KeyLock,
  type KeyRules,
  publicKeyOf,
} from './account_keys';
import type { AddressScript } from './address_script';
import type { SendPlan } from './plan_send';
import { type WitnessDigest, witnessDigests } from './witness_digests';

export interface SendRequest<Path extends string> {
  readonly account: AccountPhrase<Path>;
  readonly plan: SendPlan;
  /** What locks the payment, in hexadecimal. */
  readonly destination: string;
  /** Where the change goes; null when there is none. */
  readonly change: AddressScript | null;
}

interface SigningKey {
  readonly lock: KeyLock;
  readonly publicKey: Uint8Array;
  readonly privateKey: Uint8Array;
}

export interface SigningInput extends SigningKey {
  readonly txid: Uint8Array;
  readonly index: number;
  readonly value: bigint;
}

export interface SigningRules<Path extends string> extends KeyRules<Path> {
  readonly coinName: string;
  readonly sequence: number;
  /** Signs the input at a place, with a signature of the planned size. */
  readonly sign: (transaction: Transaction, place: number, key: SigningKey, digest: WitnessDigest) => void;
}

/** Gives the signed transaction in hexadecimal. Its inputs and outputs are in the order of BIP69, which tells nothing. */
export async function signSend<Path extends string>(
  rules: SigningRules<Path>,
  { account, change, destination, plan }: SendRequest<Path>,
): Promise<string> {
  if ((plan.change === null) !== (change === null)) {
    throw new RangeError('a change amount and a change address go together');
  }
  const keyOf = keyFinder(rules, await accountNode(rules, account), account.path);
  const inputs: readonly SigningInput[] = [...plan.inputs]
    .sort((a, b) => compare(a.txid, b.txid) || a.index - b.index)
    .map(({ index, script, txid, value }) => ({ ...keyOf(script), txid: hexToBytes(txid), index, value }));
  const outputs = [{ script: destination, amount: plan.amount }];
  if (change && plan.change !== null) {
    keyOf(change); // Change to an address without a key would be lost.
    outputs.push({ script: change.script, amount: plan.change });
  }
  const spent = inputs.reduce((sum, { value }) => sum + value, 0n);
  if (spent !== outputs.reduce((sum, { amount }) => sum + amount, plan.fee)) {
    throw new RangeError('the coins are not worth the outputs and the fee');
  }
  const ordered = outputs
    .sort((a, b) => compare(a.amount, b.amount) || compare(a.script, b.script))
    .map(({ amount, script }) => ({ amount, script: hexToBytes(script) }));
  return bytesToHex(sign(rules, inputs, ordered));
}

function sign(
  rules: Pick<SigningRules<never>, 'sequence' | 'sign'>,
  inputs: readonly SigningInput[],
  outputs: readonly { readonly script: Uint8Array; readonly amount: bigint }[],
): Uint8Array {
  const { sequence } = rules;
  const transaction = new Transaction({
    allowLegacyWitnessUtxo: true,
    allowUnknownOutputs: true,
    lowR: true,
  });
  for (const { index, lock, txid, value } of inputs) {
    const { redeemScript, script } = lock;
    const witnessUtxo = { script, amount: value };
    transaction.addInput({ txid, index, sequence, witnessUtxo, ...(redeemScript && { redeemScript }) });
  }
  for (const output of outputs) {
    transaction.addOutput(output);
  }
  const digest = witnessDigests(inputs, outputs, sequence);
  for (const [place, key] of inputs.entries()) {
    rules.sign(transaction, place, key, digest);
  }
  return transaction.extract();
}

function keyFinder<Path extends string>(rules: SigningRules<Path>, account: HDKey, path: Path) {
  const chains = { receive: chainNode(account, 'receive'), change: chainNode(account, 'change') };
  return ({ chain, index, script }: AddressScript): SigningKey => {
    const key = chains[chain].deriveChild(index);
    const publicKey = publicKeyOf(key);
    const lock = rules.lockOf(path, publicKey);
    if (!key.privateKey || bytesToHex(lock.script) !== script) {
      throw new TransactionException(`${rules.coinName} ${chain} address ${index} does not match its key`);
    }
    return { lock, publicKey, privateKey: key.privateKey };
  };
}

function compare<T extends bigint | string>(a: T, b: T): number {
  return a < b ? -1 : Number(a > b);
}
