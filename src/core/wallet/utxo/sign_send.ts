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

export interface SendRequest<Path extends string> {
  readonly account: AccountPhrase<Path>;
  readonly plan: SendPlan;
  /** What locks the payment, in hexadecimal. */
  readonly destination: string;
  /** Where the change goes; null when there is none. */
  readonly change: AddressScript | null;
}

/** A coin to spend and what proves that it may be. */
export interface SigningInput {
  readonly value: bigint;
  readonly lock: KeyLock;
  readonly publicKey: Uint8Array;
  readonly privateKey: Uint8Array;
}

export interface SigningRules<Path extends string> extends KeyRules<Path> {
  readonly coinName: string;
  readonly sequence: number;
  /** Signs all inputs, in the order of the transaction, with signatures of the planned size. */
  readonly sign: (transaction: Transaction, inputs: readonly SigningInput[]) => void;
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
  const coins = [...plan.inputs].sort((a, b) => compare(a.txid, b.txid) || a.index - b.index);
  const inputs = coins.map(({ script, value }) => ({ ...keyOf(script), value }));
  const outputs = [{ script: destination, amount: plan.amount }];
  if (change && plan.change !== null) {
    keyOf(change); // Change to an address without a key would be lost.
    outputs.push({ script: change.script, amount: plan.change });
  }
  const spent = inputs.reduce((sum, { value }) => sum + value, 0n);
  if (spent !== outputs.reduce((sum, { amount }) => sum + amount, plan.fee)) {
    throw new RangeError('the coins are not worth the outputs and the fee');
  }

  const transaction = new Transaction({
    allowLegacyWitnessUtxo: true,
    allowUnknownOutputs: true,
    lowR: true,
  });
  for (const [place, { index, txid }] of coins.entries()) {
    const { lock, value } = inputs[place] as SigningInput;
    transaction.addInput({
      txid,
      index,
      sequence: rules.sequence,
      witnessUtxo: { script: lock.script, amount: value },
      ...(lock.redeemScript && { redeemScript: lock.redeemScript }),
    });
  }
  for (const { amount, script } of outputs.sort(byAmount)) {
    transaction.addOutput({ script: hexToBytes(script), amount });
  }
  rules.sign(transaction, inputs);
  return bytesToHex(transaction.extract());
}

function keyFinder<Path extends string>(rules: SigningRules<Path>, account: HDKey, path: Path) {
  const chains = { receive: chainNode(account, 'receive'), change: chainNode(account, 'change') };
  return ({ chain, index, script }: AddressScript): Omit<SigningInput, 'value'> => {
    const key = chains[chain].deriveChild(index);
    const publicKey = publicKeyOf(key);
    const lock = rules.lockOf(path, publicKey);
    if (!key.privateKey || bytesToHex(lock.script) !== script) {
      throw new TransactionException(`${rules.coinName} ${chain} address ${index} does not match its key`);
    }
    return { lock, publicKey, privateKey: key.privateKey };
  };
}

interface Output {
  readonly script: string;
  readonly amount: bigint;
}

function byAmount(a: Output, b: Output): number {
  return compare(a.amount, b.amount) || compare(a.script, b.script);
}

function compare<T extends bigint | string>(a: T, b: T): number {
  return a < b ? -1 : Number(a > b);
}
