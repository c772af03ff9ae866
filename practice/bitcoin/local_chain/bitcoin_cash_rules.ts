/*
 * Gives a `LocalChain` the rules of Bitcoin Cash, with libauth for addresses, encoding and script
 * checks. Raw hexadecimal is decoded when a transaction is read and again when its scripts are
 * judged. Libauth returns its errors as strings, so each result is tested for its type before use.
 */
import { randomBytes } from 'node:crypto';
import {
  cashAddressToLockingBytecode,
  createVirtualMachineBCH,
  decodeTransactionBCH,
  encodeTransactionBCH,
  hexToBin,
  type TransactionCommon,
} from '@bitauth/libauth';
import type { ChainRules } from './chain_rules';
import { bitcoinCashHeaders } from './genuine_headers';
import { idOf } from './hash_twice';

/**
 * Made once and shared by every check.
 */
const judge = createVirtualMachineBCH();

export const bitcoinCashRules: ChainRules = {
  genuineHeaders: bitcoinCashHeaders,
  protocol: '1.5',
  allowsReplacement: false,
  alreadyMined: 'transaction already in block chain',

  scriptOf(address) {
    // The prefix may be left out of an address, but the parser gets it in any case.
    const locking = cashAddressToLockingBytecode(address.includes(':') ? address : `bitcoincash:${address}`);
    return typeof locking === 'string' ? null : locking.bytecode;
  },

  read(raw) {
    const { inputs, outputs } = decode(raw);
    return {
      id: idOf(raw),
      raw,
      size: raw.length / 2,
      inputs: inputs.map(
        ({ outpointTransactionHash, outpointIndex }) =>
          `${Buffer.from(outpointTransactionHash).toString('hex')}:${outpointIndex}`,
      ),
      outputs,
    };
  },

  writeStrangersPayment(outputs) {
    // Shaped like a spent key-hash coin: a push of 65 random bytes for the signature, then a push
    // of 33 for a compressed public key, which starts with 2.
    const input = {
      outpointTransactionHash: randomBytes(32),
      outpointIndex: 0,
      sequenceNumber: 0xffffffff,
      unlockingBytecode: Buffer.concat([
        Buffer.from([65]),
        randomBytes(65),
        Buffer.from([33, 2]),
        randomBytes(32),
      ]),
    };
    const bytes = encodeTransactionBCH({ version: 2, inputs: [input], outputs: [...outputs], locktime: 0 });
    return Buffer.from(bytes).toString('hex');
  },

  refusalOf({ raw }, coins) {
    // Coins have to be in the order of the inputs.
    const verdict = judge.verify({ sourceOutputs: [...coins], transaction: decode(raw) });
    return verdict === true ? null : verdict;
  },
};

function decode(raw: string): TransactionCommon {
  const transaction = decodeTransactionBCH(hexToBin(raw));
  // `read` has to throw on bad input, so the error text becomes an exception here.
  if (typeof transaction === 'string') {
    throw new TypeError(transaction);
  }
  return transaction;
}
