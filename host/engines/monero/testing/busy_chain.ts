import { createServer } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { type Listening, listening } from '../../../testing/listening';
import { MadeChain } from './made_chain';
import {
  bytes,
  type MadeTransaction,
  type MadeWallet,
  madeTransaction,
  payTo,
  strangeOutput,
  transactionKey,
} from './made_transaction';

/** As many as the main network has. */
const paymentsEach = 40;
/** After so many blocks the same payments come again. */
const differentBlocks = 20;

interface BusyChainOrder {
  readonly blocks: number;
  /** Its payments come among the others. */
  readonly wallet: MadeWallet;
  readonly blocksPerOwnPayment: number;
  /** Since August 2022 payments tell most wallets that they are not meant. */
  readonly isTagged?: boolean;
}

/** A chain like that of the main network. */
export function busyChain(order: BusyChainOrder): MadeChain {
  const { blocks, wallet, blocksPerOwnPayment, isTagged = true } = order;
  const chain = new MadeChain();
  // Daemons put no more than 20,000 payments into an answer.
  chain.perAnswer = 20_000 / paymentsEach;
  const payments = Array.from({ length: differentBlocks }, (_, block) =>
    Array.from({ length: paymentsEach }, (_, index) =>
      strangePayment(paymentsEach * block + index, isTagged),
    ),
  );
  for (let height = 1; height < blocks; height += 1) {
    const others = payments[height % differentBlocks] ?? [];
    const isOwn = height % blocksPerOwnPayment === 0;
    const own = isOwn ? [payTo(wallet, { amount: height, isTagged })] : [];
    chain.grow(1, { transactions: [...own, ...others.slice(own.length)] });
  }
  return chain;
}

function strangePayment(seed: number, isTagged: boolean): MadeTransaction {
  const paymentId = bytes(2, 9, 1, Buffer.alloc(8, seed));
  return madeTransaction({
    outputs: [strangeOutput(2 * seed, isTagged), strangeOutput(2 * seed + 1, isTagged)],
    extra: bytes(1, transactionKey(1_000_000 + seed), paymentId),
  });
}

/** For wallets that ask over the network. */
export function serveChain(chain: MadeChain): Promise<Listening> {
  return listening(
    createServer(async (request, response) => {
      // On a connection that is kept Monero's wallets wait 40 ms for each request to be taken.
      response.shouldKeepAlive = false;
      const { status, body } = await chain.post(request.url ?? '', await buffer(request));
      response.writeHead(status, { 'content-length': body.length }).end(body);
    }),
  );
}
