/*
 * Gives a `LocalChain` the rules of Bitcoin: bitcore parses transactions and runs their scripts,
 * while scure's encoder writes the strangers' payments. A wallet's transaction is tested for its
 * size, then for dust, and last input by input against the scripts of the coins it spends. The
 * first test that fails gives the reason.
 */
import { randomBytes } from 'node:crypto';
import type { Output } from '@bitauth/libauth';
import { RawTx } from '@scure/btc-signer';
import bitcore from 'bitcore-lib';
import type { ChainRules } from './chain_rules';
import { bitcoinHeaders } from './genuine_headers';

const { Script, Transaction } = bitcore;
const { Interpreter } = Script;

const flags =
  Interpreter.SCRIPT_VERIFY_P2SH |
  Interpreter.SCRIPT_VERIFY_STRICTENC |
  Interpreter.SCRIPT_VERIFY_LOW_S |
  Interpreter.SCRIPT_VERIFY_NULLDUMMY |
  Interpreter.SCRIPT_VERIFY_MINIMALDATA |
  Interpreter.SCRIPT_VERIFY_WITNESS |
  Interpreter.SCRIPT_VERIFY_TAPROOT;

/**
 * In virtual bytes, as `read` gives them; exactly this many still pass.
 */
const largestStandardSize = 100_000;

export const bitcoinRules: ChainRules = {
  genuineHeaders: bitcoinHeaders,
  protocol: '1.4',
  allowsReplacement: true,
  alreadyMined: 'Transaction outputs already in utxo set',

  scriptOf(address) {
    // Bitcore throws on an address it can't read, where the rules ask for null.
    try {
      return Script.fromAddress(address).toBuffer();
    } catch {
      return null;
    }
  },

  read(raw) {
    const { id, vsize, inputs, outputs } = new Transaction(raw);
    return {
      id,
      raw,
      size: vsize,
      inputs: inputs.map(({ prevTxId, outputIndex }) => `${prevTxId.toString('hex')}:${outputIndex}`),
      outputs: outputs.map(({ satoshis, script }) => ({
        valueSatoshis: BigInt(satoshis),
        lockingBytecode: script.toBuffer(),
      })),
    };
  },

  writeStrangersPayment(outputs) {
    const input = {
      txid: randomBytes(32),
      index: 0,
      finalScriptSig: new Uint8Array(),
      sequence: 0xfffffffd,
    };
    // Shaped like the witness of a key-hash spend: 71 bytes for a signature, and a compressed
    // public key of 33 that starts with 2.
    const witness = [randomBytes(71), Buffer.concat([Buffer.from([2]), randomBytes(32)])];
    const bytes = RawTx.encode({
      version: 2,
      segwitFlag: true,
      inputs: [input],
      outputs: outputs.map(({ valueSatoshis, lockingBytecode }) => ({
        amount: valueSatoshis,
        script: lockingBytecode,
      })),
      witnesses: [witness],
      lockTime: 0,
    });
    return Buffer.from(bytes).toString('hex');
  },

  refusalOf({ raw, size, outputs }, coins) {
    if (size > largestStandardSize) {
      return 'tx-size';
    }
    if (outputs.some(isDust)) {
      return 'dust';
    }
    const transaction = new Transaction(raw);
    // Inputs and coins are matched by index, so `coins` must keep the order of the inputs.
    for (const [index, { script, getWitnesses }] of transaction.inputs.entries()) {
      const { lockingBytecode = new Uint8Array(), valueSatoshis = 0n } = coins[index] ?? {};
      // Some inputs lack this method. It was taken off its input, so it needs that input back as
      // `this`.
      const witness = getWitnesses?.call(transaction.inputs[index]) ?? [];
      // A new one for each input, so that `errstr` tells of this input alone.
      const judge = new Interpreter();
      const locking = new Script(Buffer.from(lockingBytecode));
      // The value matters because witness signatures cover the amount that is spent.
      if (!judge.verify(script, locking, transaction, index, flags, witness, Number(valueSatoshis))) {
        return `mandatory-script-verify-flag-failed (${judge.errstr})`;
      }
    }
    return null;
  },
};

/** It would cost more than a third of its value to spend it, at 1 satoshi a byte. */
function isDust({ lockingBytecode: script, valueSatoshis }: Output): boolean {
  // Scripts that start with OP_RETURN can't be spent, so no amount is too small for them.
  const isForgotten = script[0] === 0x6a;
  // A version, then one push that fills the rest: 22 bytes are 0, 20 and a hash of 20 bytes.
  const isWitnessProgram =
    (script[0] === 0 || (script[0] ?? 0) > 0x50) && script.length === (script[1] ?? 0) + 2;
  const bytesToSpend = isWitnessProgram ? 67 : 148;
  // A witness key hash needs 3 × (8 + 1 + 22 + 67) = 294 satoshis, an older key hash of 25 bytes 3
  // × (8 + 1 + 25 + 148) = 546. Exactly that much is enough.
  return !isForgotten && valueSatoshis < BigInt(3 * (8 + 1 + script.length + bytesToSpend));
}
