/*
 * Checks the simulated chain and its node together, from signing a payment to reading back what it
 * did. Each test gets a fresh chain and node from `startNode`, and asks the node's methods
 * directly; only the last one goes through a real server and WebSocket. Sent transactions wait
 * until a block is mined, so `mine` must run before their effects are looked for, whereas
 * `chain.pay`, `chain.mint` and `chain.send` mine a block themselves.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import {
  type Address,
  appendTransactionMessageInstructions,
  type Blockhash,
  compileTransaction,
  compressTransactionMessageUsingAddressLookupTables,
  createNoopSigner,
  createTransactionMessage,
  getAddressDecoder,
  getBase64EncodedWireTransaction,
  type SignatureBytes,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
} from '@solana/kit';
import { getTransferSolInstruction } from '@solana-program/system';
import { extension, findAssociatedTokenPda, getFreezeAccountInstruction } from '@solana-program/token-2022';
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { jsonMember } from '#/core/utils/json_member';
import { parseJson } from '#/core/utils/parse_json';
import { RpcError } from '../servers/json_rpc';
import { startServer } from '../servers/start_server';
import { blockhashLifetime } from './chain_figures';
import { SolanaChain } from './solana_chain';
import { SolanaNode } from './solana_node';
import { tokenPrograms } from './token_programs';

const key = new Uint8Array(32).fill(7);
const wallet = getAddressDecoder().decode(ed25519.getPublicKey(key));
const friend = addressOf(9);
/**
 * The friend is second, so a payment that uses the table names them by index 1. A lookup that
 * ignored the index would find the other address.
 */
const tableOfFriends = [addressOf(78), friend];
const base64 = { encoding: 'base64' };

interface Payment {
  readonly blockhash: string;
  /** Names the friend by their place in this table. */
  readonly table?: Address;
}

function addressOf(byte: number): Address {
  return getAddressDecoder().decode(new Uint8Array(32).fill(byte));
}

function signPayment(amount: bigint, { blockhash, table }: Payment): string {
  // This signer only marks the wallet as one that must sign. The signature itself is made below,
  // over the compiled bytes.
  const source = createNoopSigner(wallet);
  const instruction = getTransferSolInstruction({ source, destination: friend, amount });
  const message = appendTransactionMessageInstructions(
    [instruction],
    setTransactionMessageLifetimeUsingBlockhash(
      { blockhash: blockhash as Blockhash, lastValidBlockHeight: 0n },
      setTransactionMessageFeePayer(wallet, createTransactionMessage({ version: 0 })),
    ),
  );
  const { messageBytes } = compileTransaction(
    table
      ? compressTransactionMessageUsingAddressLookupTables(message, { [table]: tableOfFriends })
      : message,
  );
  const signature = ed25519.sign(new Uint8Array(messageBytes), key) as SignatureBytes;
  return getBase64EncodedWireTransaction({ messageBytes, signatures: { [wallet]: signature } });
}

function startNode() {
  const chain = new SolanaChain();
  const node = new SolanaNode(null, chain);
  // Calls the method without any server between, so a refusal arrives here as a thrown error.
  const ask = (method: string, ...params: unknown[]) => node.methods[method]?.(params);
  const read = (method: string, ...params: unknown[]) => jsonMember(ask(method, ...params), 'value');
  return {
    chain,
    node,
    ask,
    read,
    // Asked of the node rather than the chain, so it is an older one when the node is behind.
    blockhash: () => String(jsonMember(read('getLatestBlockhash'), 'blockhash')),
    /** What the wallet and its friend have. */
    balances: () => [wallet, friend].map((address) => read('getBalance', address)),
  };
}

test('a payment lands in the next block, and the history tells what it did to whom', () => {
  const { ask, balances, blockhash, chain, read } = startNode();
  chain.pay(wallet, 10_000_000n);
  const table = addressOf(77);
  chain.setLookupTable(table, tableOfFriends);
  const signature = ask(
    'sendTransaction',
    signPayment(2_000_000n, { blockhash: blockhash(), table }),
    base64,
  );
  // The transaction has been taken but has no block yet, so its signature is still unknown.
  expect(read('getSignatureStatuses', [signature])).toEqual([null]);
  chain.mine();
  expect(read('getSignatureStatuses', [signature])).toMatchObject([
    { confirmationStatus: 'confirmed', err: null },
  ]);
  // 10,000,000 less the payment of 2,000,000 and the fee of 5,000 leaves 7,995,000.
  expect(balances()).toEqual([7_995_000n, 2_000_000n]);
  expect(ask('getSignaturesForAddress', friend)).toMatchObject([{ signature }]);
  const options = { encoding: 'json', maxSupportedTransactionVersion: 1 };
  expect(ask('getTransaction', signature, options)).toMatchObject({
    transaction: { message: { accountKeys: [wallet, addressOf(0)] } },
    meta: {
      fee: 5000n,
      preBalances: [10_000_000n, 1n, 0n],
      postBalances: [7_995_000n, 1n, 2_000_000n],
      loadedAddresses: { writable: [friend], readonly: [] },
    },
  });
});

test('refuses what the network would refuse, in its words', () => {
  const { ask, blockhash, chain } = startNode();
  // One byte more than the 1232 that a transaction may have.
  const long = Buffer.alloc(1233).toString('base64');
  expect(() => ask('simulateTransaction', long, base64)).toThrow('too large: 1233 bytes');
  const refusalOf = (transaction: string) => {
    try {
      return ask('sendTransaction', transaction, base64);
    } catch (error) {
      // Refusals by the runtime carry their reason in `err`; others, such as a bad signature, are
      // told apart by their code alone.
      return error instanceof RpcError ? (jsonMember(error.data, 'err') ?? error.code) : error;
    }
  };
  const pay = (amount: bigint) => signPayment(amount, { blockhash: blockhash() });
  expect(refusalOf(pay(1n))).toBe('AccountNotFound');
  chain.pay(wallet, 10_000_000n);
  // The fee is taken first, so only 9,995,000 is left for a transfer of 10,000,000. The 0 is the
  // place of the instruction.
  expect(refusalOf(pay(10_000_000n))).toEqual({ InstructionError: [0, { Custom: 1 }] });
  // A new account must hold enough to be exempt from rent, and 1 lamport isn't. Index 1 is the
  // friend.
  expect(refusalOf(pay(1n))).toEqual({ InsufficientFundsForRent: { account_index: 1 } });
  // Here the payer is the one left with too little: 10,000,000 - 5,000 - 9,994,999 = 1.
  expect(refusalOf(pay(9_994_999n))).toEqual({ InsufficientFundsForRent: { account_index: 0 } });
  const forged = Buffer.from(pay(2_000_000n), 'base64');
  // Byte 0 counts the signatures and the next 64 are the only one, so this flips a bit of the
  // signature and leaves the message intact.
  forged[10] = (forged[10] ?? 0) ^ 1;
  expect(refusalOf(forged.toString('base64'))).toBe(-32003);
  // Both have the same blockhash. The amounts differ because equal messages would get equal
  // signatures, and so be the same transaction.
  const [paid, late] = [pay(2_000_000n), pay(2_000_001n)];
  refusalOf(paid);
  // The first of these blocks takes the paid one; the rest make the blockhash too old. The paid
  // one is then still refused as processed, not as expired.
  chain.mine(blockhashLifetime);
  expect(refusalOf(paid)).toBe('AlreadyProcessed');
  expect(refusalOf(late)).toBe('BlockhashNotFound');
});

test('a node that is behind knows neither the payment nor the money', () => {
  const { balances, blockhash, chain, node, read } = startNode();
  const signature = chain.pay(friend, 5_000_000n);
  // It comes second because 1 lamport alone couldn't open the account. Each payment makes one
  // block, so 2 behind is before both and 1 behind is between them.
  chain.pay(friend, 1n);
  node.blocksBehind = 2;
  const old = blockhash();
  expect([balances()[1], read('getSignatureStatuses', [signature])]).toEqual([0, [null]]);
  node.blocksBehind = 1;
  expect(balances()[1]).toBe(5_000_000n);
  expect(read('isBlockhashValid', old)).toBe(true);
});

test('tells of tokens of the newer program what their issuers decided', async () => {
  const { chain, read } = startNode();
  const [mint, nobody] = [addressOf(50), addressOf(0)];
  chain.addToken(mint, {
    decimals: 2,
    extensions: [extension('TransferHook', { authority: nobody, programId: nobody })],
  });
  await chain.mint(mint, wallet, 1250n);
  const token = { mint, owner: wallet, tokenProgram: tokenPrograms.newer };
  const [account] = await findAssociatedTokenPda(token);
  // `owner` is whoever may freeze, which is the stranger, not the wallet. Minting has to come
  // first, since a frozen account takes no tokens.
  chain.send([getFreezeAccountInstruction({ account, mint, owner: chain.stranger })]);
  const info = (details: object) => ({ data: { parsed: { info: details } } });
  const parsed = { encoding: 'jsonParsed' };
  expect(read('getTokenAccountsByOwner', wallet, { programId: tokenPrograms.newer }, parsed)).toMatchObject([
    {
      pubkey: account,
      account: info({ state: 'frozen', tokenAmount: { amount: '1250', uiAmountString: '12.5' } }),
    },
  ]);
  expect(read('getAccountInfo', mint, parsed)).toMatchObject(
    info({ decimals: 2, extensions: [{ extension: 'transferHook', state: { programId: null } }] }),
  );
});

test('tells over a WebSocket that an account has changed', async () => {
  const { chain, node } = startNode();
  await startServer(node);
  const socket = new WebSocket(`ws://${node.address}`);
  const heard: unknown[] = [];
  socket.on('message', (text) => heard.push(parseJson(String(text))));
  socket.on('open', () => {
    const request = { jsonrpc: '2.0', id: 5, method: 'accountSubscribe', params: [friend, base64] };
    socket.send(JSON.stringify(request));
  });
  // Paying before the subscription is in place would change the account with nobody told.
  await expect.poll(() => node.updates?.addresses).toEqual([friend]);
  // Nobody has subscribed to the wallet. The list below must match in length too, so a
  // notification about this payment would fail the test.
  chain.pay(wallet, 1_000_000n);
  chain.pay(friend, 3_000_000n);
  await expect
    .poll(() => heard)
    .toMatchObject([
      { id: 5 },
      { method: 'accountNotification', params: { result: { value: { lamports: 3_000_000 } } } },
    ]);
});
