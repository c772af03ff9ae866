import { createServer } from 'node:http';
import { HttpClient, type MoneroWalletFull } from 'monero-ts';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { BroadcastUncertainException } from '#/core/error/transaction_errors';
import { type Listening, listening } from '../../testing/listening';
import type { BuiltPayment } from './build_payment';
import { LibraryRequests } from './library_requests';
import { MoneroDaemon } from './monero_daemon';
import { sendPayment } from './send_payment';

type Reaction = 'takes' | 'refuses' | 'is lost';

let reactions: Reaction[];
let server: Listening;
let daemon: MoneroDaemon;
let requests: LibraryRequests;

beforeEach(async () => {
  server = await listening(
    createServer((request, response) => {
      if (request.url === '/get_info') {
        response.end('{"height":1}');
      } else if (reactions[0] === 'is lost') {
        request.socket.destroy();
        reactions.shift();
      } else {
        const taken = reactions.shift() === 'takes';
        const refusal = {
          status: 'Failed',
          reason: '',
          double_spend: true,
          invalid_input: true,
          too_big: false,
        };
        response.end(JSON.stringify(taken ? { status: 'OK' } : refusal));
      }
    }),
  );
  daemon = new MoneroDaemon(`127.0.0.1:${server.port}`);
  requests = new LibraryRequests(daemon.post);
});
afterEach(async () => {
  daemon.close();
  await server.close();
});

/** Sends as the library does, and is as silent about what went wrong. */
const wallet = {
  getTxs: async ({ hash }: { hash: string }) => (hash === 'in a block' ? [{}] : []),
  async relayTxs() {
    const answer = await HttpClient.request({ uri: 'http://any/sendrawtransaction', body: '{}' }).catch(
      () => null,
    );
    if (answer === null || JSON.parse(answer.body).status !== 'OK') {
      throw new Error('Failed to commit tx');
    }
  },
} as unknown as MoneroWalletFull;

async function send(...hashes: readonly string[]): Promise<string> {
  const transactions = hashes.map((hash) => ({ hash, metadata: 'cd' }));
  const failure = await sendPayment(wallet, requests, { transactions } as unknown as BuiltPayment);
  // Callers go by the text.
  expect(BroadcastUncertainException.looksLikeTimeout(failure?.message ?? '')).toBe(
    failure?.mayHaveLeft ?? false,
  );
  return failure?.message ?? 'none';
}

test.each<{ daemon: Reaction[]; error: RegExp }>([
  { daemon: ['takes'], error: /^none$/ },
  { daemon: ['refuses'], error: /refused .*: double spend, invalid input$/ },
  { daemon: ['is lost', 'takes'], error: /^none$/ },
  // It was taken the first time, and is in a block by now.
  { daemon: ['is lost', 'refuses', 'refuses'], error: /timed out/ },
])('when the daemon $daemon, the error is $error', async ({ daemon, error }) => {
  reactions = daemon;
  expect(await send('ab')).toMatch(error);
  expect(reactions).toEqual([]);
});

test('a payment of which a part has left is not reported as refused', async () => {
  reactions = ['takes', 'refuses'];
  expect(await send('ab', 'cd')).toContain('only a part was sent');
});

test('what is in a block already is not sent again', async () => {
  reactions = ['takes', 'refuses'];
  expect(await send('in a block', 'ab')).toBe('none');
  expect(reactions).toEqual(['refuses']);
});

test('without a daemon it is certain that nothing was sent', async () => {
  await server.close();
  expect(await send('ab')).toContain('nothing was sent');
});
