/*
 * Measures how an app takes in 1,000 notes that another holder of the wallet has shared: the time,
 * and the longest gap between frames meanwhile. The app makes a wallet and turns sharing on, and
 * `fill` then puts the notes on a local server under keys from the wallet's phrase. `timeArrival`
 * sends the app to the background and back, which makes it ask for the notes. The server notes the
 * time of each request, and the page watches its own frames.
 */
import type { IncomingMessage } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { bytesToHex } from '@noble/hashes/utils.js';
import { NotesProtocol } from '#/core/shared_notes/notes_protocol';
import type { App } from '../e2e/driver/app';
import { readPhrase } from '../e2e/driver/phrases';
import { shareNotes } from '../e2e/driver/share_notes';
import { readRecoveryPhrase } from '../host/engines/zano/recovery_phrase';
import { walletKeysOf } from '../host/engines/zano/wallet_keys';
import { NotesServer } from '../practice/services/notes_server';
import type { Bench } from './bench';
import { withApp } from './with_app';

const pin = '135790';
const pages = 10;
const notesOnAPage = 100;

export default [
  {
    name: '1,000 notes of somebody who holds the wallet too',
    unit: 'ms',
    allowed: 1000,
    run: async () => (await receiveNotes()).time,
  },
  {
    name: 'Longest time without a frame meanwhile',
    unit: 'ms',
    allowed: 50,
    run: async () => (await receiveNotes()).longestFrame,
  },
] satisfies Bench[];

async function receiveNotes() {
  const server = new PunctualServer();
  await server.start();
  try {
    return await withApp(
      async (app) => {
        await app.start();
        await app.key('chain_row_zano').tap();
        await app.key('wallets_create').tap();
        await app.choosePin(pin);
        const phrase = await readPhrase(app, pin);
        await shareNotes(app, 'Ann', pin);
        await fill(server, phrase);
        return await timeArrival(app, server);
      },
      { settings: { NOTES_API_URL: server.url } },
    );
  } finally {
    await server.stop();
  }
}

/** With one note more than is measured: who asks for the last page has stored the others. */
async function fill(server: NotesServer, phrase: string): Promise<void> {
  const { view } = walletKeysOf(await readRecoveryPhrase(phrase, ''));
  const keys = await NotesProtocol.deriveKeys(bytesToHex(view.secret));
  if (!keys) {
    throw new Error('The wallet has no view key.');
  }
  const deviceId = '0123456789abcdef';
  // Ten pages of 100 and one note more make 1,001, which needs an eleventh page.
  const records = Array.from({ length: pages * notesOnAPage + 1 }, async (_, index) => {
    // Number 255 becomes "ff" after 62 zeros, so each note has a transaction of its own and none
    // replaces another.
    const txHash = index.toString(16).padStart(64, '0');
    const note = `What number ${index} was for`;
    return {
      recordId: NotesProtocol.recordIdFor(keys.encKey, txHash, deviceId),
      blob: await NotesProtocol.encodeNoteRecord(keys.encKey, {
        txHash,
        deviceId,
        note,
        author: 'Bob',
        updatedAt: index + 1,
        deleted: false,
      }),
    };
  });
  const { ok } = await fetch(`${server.url}/notes/${keys.bucketId}`, {
    method: 'POST',
    headers: { 'x-notes-write-token': keys.writeToken },
    body: JSON.stringify({ records: await Promise.all(records) }),
  });
  if (!ok) {
    // Stops here, as the loop that waits for eleven requests would otherwise have no notes to wait
    // for.
    throw new Error('The server refuses the notes.');
  }
}

async function timeArrival(app: App, server: PunctualServer) {
  await app.background();
  await app.advanceClock(10_000);
  // Requests from the time before don't count. The array is emptied in place because the server
  // goes on using it.
  server.pulls.length = 0;
  // Awaited only at the end, since it settles after the event sent below. Awaiting it here would
  // never finish.
  const frames = app.page.evaluate(watchFrames);
  await app.resume();
  // Leaves at the eleventh request, not the tenth.
  while (server.pulls.length <= pages) {
    await wait(5);
  }
  await app.page.evaluate(() => dispatchEvent(new Event('notes-are-in')));
  // From the first request to the eleventh, both by the server's clock, so the 5 ms between looks
  // don't matter.
  const [first = 0, last = 0] = [server.pulls[0], server.pulls[pages]];
  return { time: last - first, longestFrame: await frames };
}

/** Runs in the page, from the moment when it is seen. */
async function watchFrames(): Promise<number> {
  let isWatching = true;
  addEventListener('notes-are-in', () => {
    isWatching = false;
  });
  let longest = 0;
  // A hidden page gets no frames, so this waits until the app is back and the time in the
  // background isn't counted.
  let last = await new Promise(requestAnimationFrame);
  while (isWatching) {
    // The event only ends the loop after this frame, so the last gap is still counted.
    const now = await new Promise<number>(requestAnimationFrame);
    longest = Math.max(longest, now - last);
    last = now;
  }
  return longest;
}

/** Notes when it was asked for each page. */
class PunctualServer extends NotesServer {
  readonly pulls: number[] = [];

  protected override answer(url: URL, body: string, request: IncomingMessage): unknown {
    // Only reading counts, not the request that stores the notes. The time is taken before the
    // answer is made.
    if (request.method === 'GET') {
      this.pulls.push(performance.now());
    }
    return super.answer(url, body, request);
  }
}
