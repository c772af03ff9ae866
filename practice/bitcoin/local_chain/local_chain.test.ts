/*
 * Runs one story on both chains: a stranger's coin is mined, bad spends of it are refused, then
 * good ones wait, get mined, lose their blocks and are forgotten. Each chain brings its rules,
 * address, script and way of signing. The steps build on each other, since they share one chain
 * and one coin.
 */
import { createHash } from 'node:crypto';
import { encodeCashAddress, hash160 } from '@bitauth/libauth';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { p2pkh, p2wpkh, Transaction } from '@scure/btc-signer';
import { expect, test } from 'vitest';
import { bitcoinCashRules } from './bitcoin_cash_rules';
import { bitcoinRules } from './bitcoin_rules';
import { LocalChain } from './local_chain';

/**
 * Fixed, so that addresses and scripts are the same in each run.
 */
const key = new Uint8Array(32).fill(7);
const publicKey = secp256k1.getPublicKey(key, true);

interface Spending {
  /** Outpoint and value of each coin. */
  readonly coins: readonly (readonly [string, bigint])[];
  /**
   * Amounts alone, because each output pays back to the spender's own script.
   */
  readonly outputs: readonly bigint[];
}

const bitcoin = {
  rules: bitcoinRules,
  address: p2wpkh(publicKey).address ?? '',
  script: p2wpkh(publicKey).script,
  // Reads the script from `this`, so whoever takes the function off its object has to supply one.
  sign({ coins, outputs }: Spending): string {
    const transaction = unsigned(this.script, { coins, outputs });
    transaction.sign(key);
    transaction.finalize();
    return transaction.hex;
  },
};

const bitcoinCash = {
  rules: bitcoinCashRules,
  address: cashAddressOf(publicKey),
  script: p2pkh(publicKey).script,
  sign({ coins, outputs }: Spending): string {
    const transaction = unsigned(this.script, { coins, outputs });
    for (const [index, [, value]] of coins.entries()) {
      // Bitcoin Cash signs the same kind of digest as Bitcoin's witness version 0, value included,
      // with 0x41 as the hash type.
      const digest = transaction.preimageWitnessV0(index, this.script, 0x41, value);
      const signature = secp256k1.sign(digest, key, { prehash: false, format: 'der' });
      // Two pushes: the signature with its hash type, hence the 1 added to its length, and then
      // the public key.
      const finalScriptSig = [signature.length + 1, ...signature, 0x41, publicKey.length, ...publicKey];
      transaction.updateInput(index, { finalScriptSig: new Uint8Array(finalScriptSig) }, true);
    }
    return transaction.hex;
  },
};

function unsigned(script: Uint8Array, { coins, outputs }: Spending): Transaction {
  // Lets an input with an older kind of script carry just its script and amount, without the whole
  // previous transaction.
  const transaction = new Transaction({ allowLegacyWitnessUtxo: true });
  for (const [outpoint, amount] of coins) {
    const [txid = '', index] = outpoint.split(':');
    transaction.addInput({
      txid,
      index: Number(index),
      witnessUtxo: { script, amount },
      sequence: 0xffffffff,
    });
  }
  for (const amount of outputs) {
    transaction.addOutput({ script, amount });
  }
  return transaction;
}

function cashAddressOf(owner: Uint8Array): string {
  return encodeCashAddress({ payload: hash160(owner), prefix: 'bitcoincash', type: 'p2pkh' }).address;
}

test.each([
  { name: 'Bitcoin', ...bitcoin },
  { name: 'Bitcoin Cash', ...bitcoinCash },
])('$name: takes a signed payment, and refuses what nodes refuse', ({ rules, address, script, sign }) => {
  const chain = new LocalChain(rules);
  // Electrum names a script by its SHA-256 hash with the bytes reversed.
  const scriptHash = createHash('sha256').update(script).digest().reverse().toString('hex');
  const spend = (spending: Spending) => sign.call({ script }, spending);
  // Output 1, because `pay` puts the stranger's change at 0.
  const coin = [`${chain.pay(address, 100_000n)}:1`, 100_000n] as const;
  chain.mine();

  // The value beside a coin is only what the signer believes; the chain goes by its own 100,000.
  // So a claim of 200,000 lets outputs of 100,001 be signed and then fail as too much, while a
  // claim of 90,000 makes a signature that doesn't match.
  const refused: readonly [string, RegExp][] = [
    [spend({ coins: [coin], outputs: [99_900n] }), /min relay fee/],
    [spend({ coins: [[coin[0], 200_000n]], outputs: [100_001n] }), /belowout/],
    [spend({ coins: [coin], outputs: [50_000n, 200n] }), /dust/],
    [spend({ coins: [[coin[0], 90_000n]], outputs: [80_000n] }), /script|signature|evaluating/i],
    [spend({ coins: [[`${'ab'.repeat(32)}:0`, 90_000n]], outputs: [80_000n] }), /missingorspent/],
    ['00', /decode/],
  ];
  // Refusals must leave the coin unspent, or the payment after this loop would fail.
  for (const [raw, reason] of refused) {
    expect(() => chain.submit(raw)).toThrow(reason);
  }

  const raw = spend({ coins: [coin], outputs: [90_000n, 9_000n] });
  const id = chain.submit(raw);
  expect(() => chain.submit(raw)).toThrow('txn-already-in-mempool');
  // Pays a fee of 1,000, the same as the payment that waits, so it falls short of that fee plus
  // its own size.
  expect(() => chain.submit(spend({ coins: [coin], outputs: [99_000n] }))).toThrow(
    rules.allowsReplacement ? 'insufficient fee' : 'txn-mempool-conflict',
  );
  // Spends an output that still waits itself, which is why its height is -1 in the history.
  const next = chain.submit(spend({ coins: [[`${id}:0`, 90_000n]], outputs: [80_000n] }));
  expect(chain.historyOf(scriptHash).map(({ height }) => height)).toEqual([chain.height, 0, -1]);

  chain.mine(2);
  expect(() => chain.submit(raw)).toThrow(rules.alreadyMined);
  // Three blocks replace two, so the chain is 3 higher than the block of the first coin. Both
  // spends wait again, as they were in the first of the lost blocks.
  chain.replaceBlocks(2);
  expect(chain.historyOf(scriptHash)).toEqual([
    { id: coin[0].slice(0, -2), height: chain.height - 3 },
    { id, height: 0 },
    { id: next, height: -1 },
  ]);
  chain.forgetUnconfirmed();
  expect(chain.historyOf(scriptHash)).toHaveLength(1);
  // With its spender forgotten the coin is free again, and the same bytes give the same id.
  expect(chain.submit(raw)).toBe(id);
});
