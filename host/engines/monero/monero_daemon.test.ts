import { createServer, type RequestListener, type ServerResponse } from 'node:http';
import { createServer as createTlsServer } from 'node:https';
import { setTimeout as wait } from 'node:timers/promises';
import { createSecureContext } from 'node:tls';
import { expect, onTestFinished, test, vi } from 'vitest';
import { HttpConnections } from '../../services/http/http_connections';
import { createCertificateAuthority } from '../../testing/certificate_authority';
import { listening } from '../../testing/listening';
import { paymentPath } from './daemon_paths';
import { MoneroDaemon } from './monero_daemon';

const authority = createCertificateAuthority();
const answer: RequestListener = (request, response) => {
  response.end(JSON.stringify({ height: 7, nettype: 'mainnet', encrypted: 'encrypted' in request.socket }));
};

async function daemonOf(
  server: ReturnType<typeof createServer>,
  ending = new AbortController(),
): Promise<MoneroDaemon> {
  const { port, close } = await listening(server);
  const trusted = createSecureContext({ ca: authority.certificate });
  const daemon = new MoneroDaemon(`127.0.0.1:${port}`, ending.signal, new HttpConnections(trusted));
  onTestFinished(async () => {
    daemon.close();
    await close();
  });
  return daemon;
}

test('a daemon is found with TLS and without', async () => {
  const plain = await daemonOf(createServer(answer));
  expect(await plain.info()).toMatchObject({ height: 7, encrypted: false });
  const secure = await daemonOf(createTlsServer(authority.issue(['127.0.0.1']), answer));
  expect(await secure.info()).toMatchObject({ height: 7, encrypted: true });
});

test('a daemon that hangs is left at once, but with a payment only when the wallet closes', async () => {
  let paying = Promise.withResolvers<ServerResponse>();
  const ending = new AbortController();
  const daemon = await daemonOf(
    createServer((request, response) => {
      if (request.url === '/get_info') {
        answer(request, response);
      } else if (request.url === paymentPath) {
        paying.resolve(response);
      }
    }),
    ending,
  );
  const payment = daemon.post(paymentPath, new Uint8Array(5));
  const response = await paying.promise;
  const scan = daemon.post('/get_outs.bin', new Uint8Array(5));
  daemon.close();
  await expect(scan).rejects.toMatchObject({ kind: 'cancelled' });
  response.end('taken');
  expect(new TextDecoder().decode((await payment).body)).toBe('taken');

  paying = Promise.withResolvers();
  const last = daemon.post(paymentPath, new Uint8Array(5));
  await paying.promise;
  const reason = new Error('the wallet is closed');
  ending.abort(reason);
  await expect(last).rejects.toBe(reason);
});

test('where no daemon answers, nothing is sent', async () => {
  const sent: unknown[] = [];
  const stranger = createCertificateAuthority().issue(['127.0.0.1']);
  const servers = [
    createTlsServer(stranger, answer),
    createServer(({ url }, response) => {
      sent.push(url);
      response.end('<html>');
    }),
  ];
  for (const server of servers) {
    const daemon = await daemonOf(server);
    const post = daemon.post(paymentPath, new Uint8Array(5));
    await expect(post).rejects.toMatchObject({ kind: 'connectionError' });
  }
  expect(sent).toEqual(['/get_info']);
});

test('a daemon that never comes to the end of an answer is given up', async () => {
  const daemon = await daemonOf(
    createServer((_request, response) => {
      const dripping = setInterval(() => response.write(' '), 10);
      response.once('close', () => clearInterval(dripping));
    }),
  );
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const info = expect(daemon.info()).rejects.toMatchObject({ kind: 'connectionError' });
  for (let second = 0; second < 10; second += 1) {
    await wait(50); // Some bytes come in each.
    await vi.advanceTimersByTimeAsync(1_000);
  }
  await info;
});
