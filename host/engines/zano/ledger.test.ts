/*
 * Tests that the ledger file holds up when several engine processes share it: one is killed after
 * it has answered, and two try to spend the same coin. The mortal engine runs in a child process
 * on the host's data folder, so both sides see the same wallets and ledger.
 */
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import { appendFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { ChildCalls } from '../../children/child_calls';
import { childModule } from '../../children/child_module';
import { ledgerPath } from './ledger_path';
import { type PracticeHost, startPracticeHost } from './testing/practice_host';
import { ZanoCalls } from './testing/zano_calls';

let host: PracticeHost;
let child: ChildProcess;
beforeEach(async () => {
  host = await startPracticeHost();
  // Advanced serialization carries values such as bigint, which the default JSON cannot.
  child = fork(await childModule('engine_process'), ['zano'], {
    env: { RIVEVIR_DATA: host.dataFolder },
    serialization: 'advanced',
  });
});
afterEach(async () => {
  // The first test has killed the child already. Another kill then does no harm.
  child.kill('SIGKILL');
  await host.stop();
});

/** An engine in a process that the test can kill. */
async function startMortalEngine(): Promise<ZanoCalls> {
  const calls = new ChildCalls({
    post: (message) => void child.send(message as object),
    onMessage: (listener) => child.on('message', listener),
  });
  await calls.call('start', {});
  const engine = new ZanoCalls((method, ...values) => calls.call('call', method, values));
  await engine.call('init', '', '/support', 0);
  return engine;
}

const fee = 10_000_000_000;

test('a killed engine loses nothing that it had answered', async () => {
  const { address: receiver, engine: other } = await host.createWallet('other');
  const mortal = await startMortalEngine();
  const { seed } = await mortal.call('generate', '/support/mortal', 'password');
  await mortal.startSync();
  const { address } = (await mortal.ask('getWalletInfo')).wi;
  await host.fund(address, '1', 'ZANO');
  const destinations = [{ address: receiver, amount: 7 }];
  const { tx_hash } = await mortal.invoke('transfer', { destinations, fee });
  // The transfer has been answered, so its payment must be on disk by now.
  child.kill('SIGKILL');
  // After this event the child can write nothing more, so the torn line is the last one.
  await once(child, 'close');
  // As if it had been killed while it wrote the next line.
  await appendFile(join(host.dataFolder, ledgerPath), '\n{"inputs":[],"outp');

  // This write follows the torn line. The balances below show that neither it nor the earlier
  // payment of 7 is lost.
  await host.fund(receiver, '1', 'tdUSD');
  expect(await other.balances()).toMatchObject({ ZANO: { total: 7n }, tdUSD: { total: 10_000n } });
  const engine = await host.startEngine();
  await engine.call('open', '/support/mortal', 'password');
  await engine.startSync();
  expect((await engine.invoke('get_restore_info')).seed).toBe(seed);
  const { transfers } = await engine.invoke('get_recent_txs_and_info', {
    count: 1,
    order: 'FROM_END_TO_BEGIN',
  });
  expect(transfers).toMatchObject([{ tx_hash }]);
});

test('of two processes that spend the same coin at once, one is refused', async () => {
  const { address, engine } = await host.createWallet('shared');
  const { address: receiver, engine: other } = await host.createWallet('other');
  const twin = await startMortalEngine();
  await twin.call('open', '/support/shared', 'password');
  await twin.startSync();
  // Each round brings 1 ZANO and uses 0.91 with the fee, so 0.09 stays behind. In round 10 the
  // wallet has 9 × 0.09 + 1 = 1.81, still less than the 1.82 that two payments need. More rounds
  // would let both succeed.
  for (let round = 1; round <= 10; round += 1) {
    await host.fund(address, '1', 'ZANO');
    const transfer = { destinations: [{ address: receiver, amount: 900_000_000_000 }], fee };
    const replies = await Promise.all([engine, twin].map((one) => one.invoke('transfer', transfer)));
    // Either engine may win.
    expect(replies.filter((reply) => 'tx_hash' in reply)).toHaveLength(1);
    expect(await other.balances()).toMatchObject({ ZANO: { total: BigInt(round) * 900_000_000_000n } });
  }
});
