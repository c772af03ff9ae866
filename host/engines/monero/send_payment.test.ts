import { createServer } from 'node:http';
import { json } from 'node:stream/consumers';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { type Listening, listening } from '../../testing/listening';
import { MoneroDaemon } from './monero_daemon';
import { displacedByBlocks, sendPayment } from './send_payment';

/** What becomes of a transaction that is handed over. The daemon has it after "takes" and "takes it and is lost". */
type Reaction = 'takes' | 'is busy' | 'refuses' | 'is lost' | 'takes it and is lost' | 'takes it and refuses';

let reactions: Reaction[];
/** Whether it tells what it has. */
let tells: boolean;
let sent: string[];
let taken: Set<string>;
let server: Listening;
let daemon: MoneroDaemon;

beforeEach(async () => {
  reactions = [];
  tells = true;
  sent = [];
  taken = new Set();
  server = await listening(
    createServer(async (request, response) => {
      if (request.url === '/get_info') {
        response.end('{"height":1}');
        return;
      }
      const asked = (await json(request)) as Record<'txs_hashes' | 'key_images', string[]> & {
        tx_as_hex: string;
      };
      if (request.url === '/get_transactions') {
        const [hash = ''] = asked.txs_hashes;
        const answer = taken.has(hash) ? { txs: [{}] } : { missed_tx: [hash] };
        response.end(JSON.stringify(tells ? { status: 'OK', ...answer } : { status: 'BUSY' }));
        return;
      }
      if (request.url === '/is_key_image_spent') {
        const states = asked.key_images.map((image) => ['free', 'in a block', 'waits'].indexOf(image));
        response.end(JSON.stringify(tells ? { status: 'OK', spent_status: states } : { status: 'BUSY' }));
        return;
      }
      const reaction = reactions.shift() ?? 'refuses';
      sent.push(asked.tx_as_hex);
      if (reaction.startsWith('takes')) {
        taken.add(`hash of ${asked.tx_as_hex}`);
      }
      if (reaction.endsWith('is lost')) {
        request.socket.destroy();
      } else {
        const refusal = {
          status: 'Failed',
          reason: '',
          double_spend: true,
          invalid_input: true,
          too_big: false,
        };
        const answers = { takes: { status: 'OK' }, 'is busy': { status: 'BUSY' } };
        response.end(JSON.stringify(answers[reaction as 'takes'] ?? refusal));
      }
    }),
  );
  daemon = new MoneroDaemon(`127.0.0.1:${server.port}`, new AbortController().signal);
});
afterEach(async () => {
  daemon.close();
  await server.close();
});

const send = (payment: string, isAgain = false) =>
  sendPayment(
    daemon.post,
    payment.split(' ').map((hex) => ({ hash: `hash of ${hex}`, hex, coins: [], cost: 1n })),
    isAgain,
  );

test.each<{ daemon: Reaction[]; outcome: string; reason?: string; isSilent?: boolean }>([
  { daemon: ['takes'], outcome: 'accepted' },
  { daemon: ['refuses'], outcome: 'refused', reason: 'double spend, invalid input' },
  // It is still catching up with its network, and looks at no payment.
  { daemon: ['is busy'], outcome: 'unsent' },
  { daemon: ['is lost', 'is busy', 'takes'], outcome: 'accepted' },
  { daemon: ['takes it and is lost'], outcome: 'accepted' },
  { daemon: ['takes it and refuses'], outcome: 'accepted' },
  { daemon: ['is lost', 'takes'], outcome: 'accepted' },
  // The first one may still come up somewhere.
  { daemon: ['is lost', 'refuses', 'refuses'], outcome: 'unknown', reason: 'timed out' },
  { daemon: ['refuses', 'refuses', 'refuses'], outcome: 'unknown', isSilent: true },
])('when the daemon $daemon, the payment is $outcome', async ({ daemon, outcome, reason = '', isSilent }) => {
  reactions = [...daemon];
  tells = !isSilent;
  const sending = await send('ab');
  expect(sending).toMatchObject({ outcome, reason: expect.stringContaining(reason) });
  expect(sent).toEqual(daemon.map(() => 'ab'));
});

test('a payment whose device sleeps for a day after its answer was lost is not sent again unasked', async () => {
  const clock = vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() - 86_400_000);
  onTestFinished(() => clock.mockRestore());
  reactions = ['is lost', 'takes'];
  expect(await send('ab')).toMatchObject({ outcome: 'unknown', accepted: [] });
  expect(sent).toEqual(['ab']);
});

test('a payment of several transactions leaves in full or not at all, or in part for the time being', async () => {
  reactions = ['refuses'];
  expect(await send('ab cd')).toMatchObject({ outcome: 'refused', accepted: [] });
  expect(sent).toEqual(['ab']);
  reactions = ['takes', 'refuses'];
  expect(await send('ab cd ef')).toMatchObject({
    outcome: 'unknown',
    reason: expect.stringContaining('only a part was sent'),
    accepted: ['hash of ab'],
  });
  expect(sent).toEqual(['ab', 'ab', 'cd']);
  reactions = ['refuses', 'takes'];
  expect(await send('cd ef', true)).toMatchObject({ outcome: 'unknown', accepted: ['hash of ef'] });
});

test('without a daemon it is certain that nothing was sent', async () => {
  await server.close();
  expect(await send('ab')).toMatchObject({ outcome: 'unsent' });
});

test('only what blocks have spent of a refused payment is gone for good, or all that nobody tells about', async () => {
  const payment = [['free', 'in a block'], ['waits']].map((coins) => ({
    hash: '',
    hex: '',
    coins,
    cost: 1n,
  }));
  const lost = async () => (await displacedByBlocks(daemon.post, payment)).map(({ coins }) => coins);
  expect(await lost()).toEqual([['in a block']]);
  tells = false;
  expect(await lost()).toEqual([['free', 'in a block'], ['waits']]);
});
