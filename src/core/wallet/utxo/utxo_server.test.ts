import { expect, test } from 'vitest';
import { FakeSockets } from '#/platform/sockets/fake_sockets';
import { ElectrumRpcException, ElectrumSessionException } from '../../network/electrum/electrum_exceptions';
import { bitcoinChain } from '../bitcoin/bitcoin_chain';
import { UtxoServer } from './utxo_server';
import { BroadcastRefusedException, UtxoServerException } from './utxo_server_errors';

/** What comes of it when the server answers so, line by line. */
async function outcomeOf(ask: (server: UtxoServer) => Promise<unknown>, ...answers: readonly string[]) {
  const sockets = new FakeSockets();
  const outcome = ask(new UtxoServer(sockets, 'electrum.test:50002', bitcoinChain)).catch((error) => error);
  for (const [index, answer] of ['{"id":0,"result":[]}', ...answers].entries()) {
    await expect.poll(() => sockets.connections[0]?.written.length).toBeGreaterThan(index);
    sockets.connections[0]?.receive(`${answer}\n`);
  }
  return outcome;
}

test('a server that refuses everything has not refused the payment that was on its way', async () => {
  const raw = '02000000000000000000';
  const broadcast = (server: UtxoServer) => server.broadcast(raw);
  expect(await outcomeOf(broadcast, '{"id":null,"error":{"code":1,"message":"too much"}}')).toBeInstanceOf(
    ElectrumSessionException,
  );
});

test.each([
  [-32_603, 'sendrawtransaction RPC error -26: dust', BroadcastRefusedException],
  [-32_603, `{'code': -25, 'message': 'bad-txns-inputs-missingorspent'}`, BroadcastRefusedException],
  [-32_603, 'sendrawtransaction RPC error -26: txn-already-in-mempool', undefined],
  [-32_603, 'daemon stopped on 2026-01-26, code -2500', UtxoServerException],
  [1, 'the transaction was rejected: dust', BroadcastRefusedException],
])('a payment that is answered by %i, "%s"', async (code, message, error) => {
  const answer = JSON.stringify({ id: 1, error: { code, message } });
  const outcome = await outcomeOf((server) => server.broadcast('02000000000000000000'), answer);
  expect(outcome).toEqual(error ? expect.any(error) : expect.stringMatching(/^[0-9a-f]{64}$/));
});

test.each([
  [900_000, 'another chain', ElectrumRpcException],
  [100, 'a chain to practise on', undefined],
])('a server at %i that has no block of Bitcoin Cash may be on %s', async (height, _, error) => {
  const missing = '[{"id":1,"error":{"code":-102,"message":"server busy"}}]';
  const verified = outcomeOf(
    (server) => server.verifyChain(),
    missing,
    `{"id":2,"result":{"height":${height}}}`,
  );
  expect((await verified)?.constructor).toBe(error);
});
