/*
 * Drives the practice engine through a host that starts engines and opens wallets over one data
 * folder. Most tests follow the same path: fund an address, sync, prepare, sign and broadcast,
 * with settings changed between the steps to bring about a failure. Several open the same wallet
 * in a second engine to see what the first one had saved. Amounts are checked to the last unit,
 * fees included.
 */
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type PracticeHost, startPracticeHost } from './testing/practice_host';

/**
 * Engine calls count in these units, while `host.fund` takes whole ZEC as text.
 */
const zec = 100_000_000n;

let host: PracticeHost;
// Each test gets a host of its own, so ledgers, wallets and settings don't pass from one to the
// next.
beforeEach(async () => {
  host = await startPracticeHost();
});
afterEach(async () => {
  // A stubbed engine path would otherwise be used by the tests that follow.
  vi.unstubAllEnvs();
  await host.stop();
});

/** By a wallet with 1 ZEC. */
async function signPayment() {
  const wallet = await host.openWallet('first');
  const { engine, unified: address } = wallet;
  await host.fund({ address, amount: '1' });
  await wallet.sync();
  const { expiryHeight, id } = await wallet.prepare({ address, amount: 1n });
  const { raw, txid } = await engine.call('sign', id);
  // Sends the same bytes at each call, so a test can repeat a broadcast without signing anew.
  return { engine, txid, wallet, broadcast: () => engine.call('broadcast', expiryHeight, raw) };
}

/**
 * The place on disk of what engines are told is `/support/<name>`.
 */
const fileOf = (name: string) => join(host.dataFolder, 'support', name);

test('a wallet is paid on each of its addresses, and each pays into its pool', async () => {
  const wallet = await host.openWallet('first');
  const { engine, sapling, transparent, unified } = wallet;
  await host.fund({ address: unified, amount: '1', memo: 'for 🍞' });
  await host.fund({ address: unified, amount: '2', intoOrchard: true });
  await host.fund({ address: sapling, amount: '4' });
  await host.fund({ address: transparent, amount: '8' });
  // Nothing shows before a sync: the balance comes from what the wallet has scanned, not from the
  // ledger.
  expect(await engine.call('balance')).toEqual([0n, 0n, 0n, 0n]);
  await wallet.sync();
  // The index is the pool: transparent 0, Sapling 1, Orchard 2, and 3 for what a unified address
  // gets unless Orchard is asked for.
  expect(await engine.call('balance')).toEqual([8n * zec, 4n * zec, 2n * zec, zec]);
  const rows = await engine.call('transactions');
  expect(rows).toHaveLength(4);
  expect(rows).toContainEqual(
    expect.objectContaining({ value: zec, memo: 'for 🍞', isPoolMigration: false }),
  );
  await expect(host.pay({ address: transparent, amount: '1', memo: 'open' })).rejects.toThrow('no memo');
});

test('a payment shows on both sides before it is mined, and once it is, with the same amounts', async () => {
  const alice = await host.openWallet('alice', 0);
  const bob = await host.openWallet('bob', 1);
  await host.fund({ address: alice.unified, amount: '5' });
  await alice.sync();
  await bob.sync();
  // Not awaited, because what it finds arrives as messages in `bob.mempool` while the test goes
  // on.
  void bob.engine.call('watchMempool');
  const txid = await alice.send({ address: bob.unified, amount: zec, memo: 'rent' });

  const notes = [{ account: 1, value: zec, memo: 'rent' }];
  const arrival = { kind: 'transaction', txid, amounts: [{ account: 1, amount: zec }], notes };
  await vi.waitFor(() => expect(bob.mempool).toContainEqual(arrival), 5000);
  expect(bob.mempool[0]).toMatchObject({ kind: 'height' });
  // One input and two outputs in pool 3 make two actions, so the fee is 10,000. The sender's value
  // is the amount and the fee together, below zero.
  const sent = { txid, value: -zec - 10_000n, memo: 'rent' };
  const rowOf = async () => (await alice.engine.call('transactions')).find((row) => row.txid === txid);
  const waiting = await rowOf();
  // Height and time are 0 as long as the payment waits for a block.
  expect(waiting).toMatchObject({ ...sent, height: 0, time: 0 });
  // The change counts before it is mined: 5 ZEC less 1 ZEC and the fee.
  expect(await alice.engine.call('balance')).toEqual([0n, 0n, 0n, 4n * zec - 10_000n]);

  // Brings the chain on, so that the waiting payment has a height after the next sync.
  await host.fund({ address: bob.unified, amount: '1' });
  await alice.sync();
  await bob.sync();
  // The row number must stay the same when the payment is mined, since details are asked for by
  // it.
  expect(await rowOf()).toMatchObject({ ...sent, row: waiting?.row, height: expect.any(Number) });
  expect((await rowOf())?.height).toBeGreaterThan(0);
  // One ZEC from the payment and one from the funding; the payment seen in the mempool is not
  // counted twice.
  expect(await bob.engine.call('balance')).toEqual([0n, 0n, 0n, 2n * zec]);
  expect(await alice.engine.call('transactionDetails', waiting?.row ?? -1)).toEqual({
    spends: [{ pool: 3, value: 5n * zec }],
    notes: [{ pool: 3, value: 4n * zec - 10_000n }],
    outputs: [
      { pool: 3, value: zec, address: bob.unified },
      { pool: 3, value: 4n * zec - 10_000n, address: expect.stringMatching(/^u1/) },
    ],
  });
});

test('a plan keeps its notes until it is given up, by whom it may be', async () => {
  const wallet = await host.openWallet('first');
  const { engine, unified: address } = wallet;
  await host.fund({ address, amount: '1' });
  await wallet.sync();
  const payment = { address, amount: zec / 2n };
  const plan = await wallet.prepare(payment);
  // The only note is locked whole, though the payment needs half of it, so a second plan finds
  // nothing to spend.
  expect(await engine.call('notes')).toMatchObject([{ value: zec, isLocked: true }]);
  await expect(wallet.prepare(payment)).rejects.toThrow('not enough');
  await engine.call('freePlan', plan.id);
  await expect(engine.call('sign', plan.id)).rejects.toThrow('given up');

  // This plan is never given up. Its lock has to be in the wallet's file, since the next engine
  // that opens the wallet knows of it.
  await wallet.prepare(payment);
  await engine.stop();
  const again = await host.openWallet('first');
  await expect(again.prepare(payment)).rejects.toThrow('not enough');
  // No broadcast was tried for that plan, so its lock can be lifted.
  await again.engine.call('unlockNotes');
  // Two at once don't get the same note.
  const both = await Promise.allSettled([again.prepare(payment), again.prepare(payment)]);
  // Either of the two may win, hence the sorting. There is one note, so one must fail.
  expect(both.map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected']);
});

test('whatever becomes of a broadcast, the same bytes pay once', async () => {
  const wallet = await host.openWallet('first');
  const other = await host.openWallet('second', 1);
  const { engine, unified } = wallet;
  await host.fund({ address: unified, amount: '1' });
  await wallet.sync();
  const plan = await wallet.prepare({ address: other.unified, amount: zec / 2n });
  // Signed once: all broadcasts below send these bytes.
  const { raw, txid } = await engine.call('sign', plan.id);
  const broadcast = () => engine.call('broadcast', plan.expiryHeight, raw);

  // No node is reached, so the payment surely hasn't left. That is an answer, not an error.
  await host.configure({ lostNodes: 'all' });
  expect(await broadcast()).toMatchObject({ outcome: 'unsent' });
  await host.configure({ refusal: 'mempool is full' });
  expect(await broadcast()).toEqual({ outcome: 'refused', reason: 'mempool is full' });
  // Here the call throws instead: the sender can't tell whether the payment went out.
  await host.configure({ lostAnswers: { broadcast: 'deadline has elapsed' } });
  await expect(broadcast()).rejects.toThrow('deadline has elapsed');
  // It may have left: nobody frees its notes, and no other payment can have them.
  await engine.call('freePlan', plan.id);
  // An engine that is killed now saves nothing more.
  const later = await host.openWallet('first');
  await later.engine.call('unlockNotes');
  expect(await later.engine.call('notes')).toMatchObject([{ isLocked: true }]);
  await host.configure({});
  // Sending again is how the doubt is settled: the same bytes are accepted whether or not they had
  // arrived before.
  expect(await broadcast()).toEqual({ outcome: 'accepted' });

  await engine.call('storePending', plan.expiryHeight, txid);
  await host.fund({ address: other.unified, amount: '1' });
  await other.sync();
  // The funding of 1 ZEC and half a ZEC once. Had the payment counted twice, this would be 2 ZEC.
  expect(await other.engine.call('balance')).toEqual([0n, 0n, 0n, zec + zec / 2n]);
});

test('a payment that comes too late is refused, and its notes are free again', async () => {
  const { broadcast, engine, wallet } = await signPayment();
  // Takes the chain past the expiry height of the signed payment.
  await host.mine(120);
  expect(await broadcast()).toMatchObject({
    outcome: 'refused',
    reason: expect.stringContaining('expired'),
  });
  // The notes are looked at after a sync, when the wallet has seen blocks beyond the expiry.
  await wallet.sync();
  expect(await engine.call('notes')).toMatchObject([{ isLocked: false }]);
});

test('a payment that was refused and passed on all the same keeps its notes', async () => {
  const { broadcast, engine, txid } = await signPayment();
  await host.configure({ refusal: 'bad-txns' });
  expect(await broadcast()).toMatchObject({ outcome: 'refused' });
  // After a refusal the notes can be freed, unlike after a broadcast whose answer was lost.
  await engine.call('unlockNotes');
  expect(await engine.call('notes')).toMatchObject([{ isLocked: false }]);
  // Tells the wallet that the payment is under way after all, so its note is locked again. The
  // engine goes by the txid and ignores the height, so 1 will do.
  await engine.call('storePending', 1, txid);
  expect(await engine.call('notes')).toMatchObject([{ isLocked: true }]);
});

test('a payment that was signed anew is refused', async () => {
  const wallet = await host.openWallet('first');
  await host.fund({ address: wallet.unified, amount: '1' });
  await wallet.sync();
  const { expiryHeight, id } = await wallet.prepare({ address: wallet.unified, amount: 1n });
  // Two signings of one plan spend the same note but are different transactions, so the second
  // doesn't count as a repeat of the first.
  const [first, second] = [await wallet.engine.call('sign', id), await wallet.engine.call('sign', id)];
  expect(await wallet.engine.call('broadcast', expiryHeight, first.raw)).toEqual({ outcome: 'accepted' });
  expect(await wallet.engine.call('broadcast', expiryHeight, second.raw)).toMatchObject({
    outcome: 'refused',
    reason: expect.stringContaining('spent already'),
  });
});

test('a scan tells how far it is, answers meanwhile, and goes on where it was stopped or killed', async () => {
  await host.configure({ scanSpeed: 20_000 });
  // A start this far below the tip makes the scan long enough at this speed to be stopped midway.
  // The engine started here serves only to ask for the height.
  const start = (await (await host.startEngine()).call('chainHeight')) - 200_000;
  const wallet = await host.openWallet('first', 0, start);
  await host.fund({ address: wallet.unified, amount: '1' });
  const tip = await wallet.engine.call('chainHeight');
  const scanning = wallet.engine.call('scan', tip);
  // Waits until the scan is well under way, so that the calls below meet it while it runs.
  await vi.waitFor(() => expect(wallet.progress.length).toBeGreaterThan(15), 5000);
  expect(wallet.progress).toContain(0);
  const askedAt = performance.now();
  await wallet.engine.call('transactions');
  // A scan that held up other calls until its end would break this limit.
  expect(performance.now() - askedAt).toBeLessThan(100);
  // The funding lies near the tip, which the scan hasn't reached.
  expect(await wallet.engine.call('balance')).toEqual([0n, 0n, 0n, 0n]);
  await wallet.engine.call('cancelScan');
  // A cancelled scan ends without an error, so this await must not throw.
  await scanning;
  const reached = (await wallet.engine.call('scannedHeight')) ?? 0;
  expect(reached).toBeGreaterThan(start);
  expect(reached).toBeLessThan(tip);

  // The first engine is not closed, as if it had been killed. The height must have been saved by
  // the scan itself.
  const again = await host.openWallet('first');
  expect(await again.engine.call('scannedHeight')).toBe(reached);
  // At speed 0 a scan gets nowhere by itself, yet it must still end when cancelled and leave the
  // height as it was.
  await host.configure({ scanSpeed: 0 });
  const standing = again.engine.call('scan', tip);
  await again.engine.call('cancelScan');
  await standing;
  expect(await again.engine.call('scannedHeight')).toBe(reached);
  // Without a speed set, the scan runs to the end and finds the funding that the stopped one had
  // not come to.
  await host.configure({});
  await again.sync();
  expect(await again.engine.call('balance')).toEqual([0n, 0n, 0n, zec]);
});

test('nodes are lost, behind or of another chain, each by itself', async () => {
  const engine = await host.startEngine();
  const height = await engine.call('chainHeight');
  await host.configure({
    lostNodes: ['lost.test:443'],
    blocksBehind: { 'late.test:443': 50 },
    forkedNodes: ['other.test:443'],
  });
  // The settings name nodes by host and port, the calls by a whole URL; both must lead to the same
  // node.
  const infoOf = (name: string) => engine.call('serverInfo', `https://${name}.test:443/`, 5);
  await expect(infoOf('lost')).rejects.toThrow('reached');
  // A node that is behind is still of the main chain; only its height differs.
  expect(await infoOf('late')).toMatchObject({ chainName: 'main', blockHeight: height - 50 });
  expect(await infoOf('other')).toMatchObject({ chainName: 'test' });
  expect(await infoOf('good')).toMatchObject({ chainName: 'main', blockHeight: height });
});

test('large Orchard notes are split and moved to Ironwood, one transaction a step', async () => {
  const wallet = await host.openWallet('first');
  const { engine, unified: address } = wallet;
  await host.fund({ address, amount: '15', intoOrchard: true });
  await wallet.sync();
  expect(await engine.call('migration')).toMatchObject({ notesToSplit: 1, notesToMove: 0, progress: 0 });
  const kinds: string[] = [];
  // Ten steps are more than the migration needs, so those after its end are tried too.
  for (let step = 0; step < 5; step++) {
    kinds.push((await engine.call('stepMigration')).kind);
    // Asked twice before the next block: after a split there is nothing to do until its notes can
    // be spent, while two moves can follow each other.
    kinds.push((await engine.call('stepMigration')).kind);
    await host.fund({ address, amount: '1' });
    await wallet.sync();
  }
  expect(kinds.slice(0, 5)).toEqual(['split', 'nothingToDo', 'migrate', 'migrate', 'complete']);
  expect(await engine.call('migration')).toMatchObject({ notesToMove: 0, amountLeft: 0n, progress: 1 });
  // 15 ZEC and five fundings of 1 ZEC make 20. One split and two moves cost 10,000 each, and all
  // of it ends up in pool 3.
  expect(await engine.call('balance')).toEqual([0n, 0n, 0n, 20n * zec - 30_000n]);
});

test('a wrong password, a damaged file and a disk that fails are told apart', async () => {
  const wallet = await host.openWallet('first');
  // This scan would not end by itself, so the await below shows that closing the wallet stops it.
  await host.configure({ scanSpeed: 0 });
  const scanning = wallet.engine.call('scan', 9_999_999);
  await wallet.engine.call('closeDatabase');
  await scanning;
  const engine = await host.startEngine();
  const open = (password: string) => engine.call('openDatabase', '/support/first', password);
  // Differs from the right password in one capital only.
  expect(await open('Password')).toBe('wrongPassword');
  const bytes = await readFile(fileOf('first'));
  // Flips a single bit. `with` gives a copy, so `bytes` keeps the whole file for putting it back
  // later.
  await writeFile(fileOf('first'), bytes.with(100, (bytes[100] ?? 0) ^ 1));
  expect(await open('password')).toBe('damaged');
  // A file cut short must be told as damaged too, not fail in some other way.
  await writeFile(fileOf('first'), bytes.subarray(0, 20));
  expect(await open('password')).toBe('damaged');
  await writeFile(fileOf('first'), bytes);
  expect(await open('password')).toBe('opened');
  // Reading a folder as a file fails in the file system. Such an error has to be thrown, since
  // calling the wallet damaged would be untrue.
  await mkdir(fileOf('folder'));
  // An engine holds one wallet at a time and would refuse the next one for that reason alone.
  await engine.call('closeDatabase');
  await expect(engine.call('openDatabase', '/support/folder', 'password')).rejects.toThrow('EISDIR');
});

test('what can not be saved is not sent', async () => {
  const { broadcast } = await signPayment();
  // Where the next file is written before it takes the place of the last one.
  await mkdir(fileOf('first.tmp'));
  // The wallet is saved before anything goes out. If that fails, the payment is surely unsent, and
  // the answer says so.
  expect(await broadcast()).toMatchObject({ outcome: 'unsent' });
});

test('the Sapling files are there when both are, or after a download for practice', async () => {
  const engine = await host.startEngine();
  const folder = fileOf('.zcash-params');
  await mkdir(folder);
  await writeFile(join(folder, 'sapling-spend.params'), 'spend');
  // One file of the two is not enough.
  expect(await engine.call('hasSaplingParams')).toBe(false);
  await engine.call('downloadSaplingParams');
  expect(await engine.call('hasSaplingParams')).toBe(true);
  // Takes away what the practice download left, so that the last check rests on the two files
  // alone.
  await rm(join(folder, 'practice_mark'));
  await writeFile(join(folder, 'sapling-output.params'), 'output');
  expect(await engine.call('hasSaplingParams')).toBe(true);
});

test('a setting puts another engine in its place', async () => {
  const path = join(host.dataFolder, 'other engine.mjs');
  await writeFile(
    path,
    'export const createEngine = () => ({ methods: { initialise() {}, setServer() {}, accounts: () => [7] } });',
  );
  // Must be set before the engine starts, which is when the path is looked up.
  vi.stubEnv('RIVEVIR_ZCASH_ENGINE', path);
  // The practice engine would refuse this call, as no wallet is open; 7 can only come from the
  // other module.
  expect(await (await host.startEngine()).call('accounts')).toEqual([7]);
});
