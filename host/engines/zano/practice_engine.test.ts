/*
 * Plays whole stories with practice wallets, from restoring a phrase to sending a prepared
 * transaction. Engines of one host share a ledger, which is how a payment from one wallet shows up
 * in another. The tests talk to an engine through its calls, and use the host to bring in coins,
 * strangers' payments, delays and faster blocks. Funded coins can be spent at once, while received
 * coins and change wait for ten blocks, so a test that spends several times first funds several
 * coins.
 */
import { readFile, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { ed25519 } from '@noble/curves/ed25519.js';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { integratedPracticeAddress } from '#/core/address/codecs/practice_zano_address';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { zanoAddressPattern } from '#/core/coins/zano_address';
import { keccak256 } from '#/core/crypto/keccak256';
import { type PracticeHost, startPracticeHost } from './testing/practice_host';
import type { ZanoCalls } from './testing/zano_calls';

/**
 * One ZANO in its smallest unit, so the fee below is 0.01 ZANO. The fee is a number because
 * `JSON.stringify` throws on a bigint.
 */
const zano = 1_000_000_000_000n;
const fee = 10_000_000_000;
const dollar = VerifiedAssets.tdUsd.id;

let host: PracticeHost;
// A new host for each test keeps coins, aliases and wallet files of one test out of the next.
beforeEach(async () => {
  host = await startPracticeHost();
});
afterEach(() => host.stop());

const recent = { offset: 0, count: 10, order: 'FROM_END_TO_BEGIN' };

/**
 * Written as text, not through `JSON.stringify`, so that an amount beyond 2^53 keeps all its
 * digits.
 */
function transferOf(address: string, amount: number | string, assetId = '', comment = ''): string {
  const destinations = `[{"amount":${amount},"address":"${address}","asset_id":"${assetId}"}]`;
  return `{"destinations":${destinations},"fee":${fee},"mixin":15,"comment":"${comment}","hide_receiver":true}`;
}

test('the phrase alone brings a wallet back, with another password under another phrase', async () => {
  const { engine, seed, address } = await host.createWallet('first');
  expect(seed.split(' ')).toHaveLength(25);
  expect(address).toMatch(zanoAddressPattern);
  const keys = (await engine.ask('getWalletInfo')).wi_extended;
  expect(keys.seed).toBe(seed);
  const guarded = (await engine.invoke('get_restore_info', { seed_password: 'secret' })).seed;
  expect(guarded).not.toBe(seed);

  const other = await host.startEngine();
  // The wallet is closed after each restore, as one engine restores several in a row.
  const restore = async (name: string, phrase: string, seedPassword: string) => {
    await other.call('restore', phrase, `/support/${name}`, 'password', seedPassword);
    const info = await other.ask('getWalletInfo');
    await other.ask('closeWallet');
    return info;
  };
  // Capitals and blanks around the phrase must make no difference, and the keys have to come back
  // whole, not just the address.
  expect(await restore('plain', ` ${seed.toUpperCase()}\n`, '')).toMatchObject({
    wi: { address },
    wi_extended: keys,
  });
  expect((await restore('guarded', guarded, 'secret')).wi.address).toBe(address);
  // A wrong seed password isn't noticed as an error: it opens a different wallet, and only the
  // address tells.
  expect((await restore('mistaken', guarded, 'Secret')).wi.address).not.toBe(address);

  const words = seed.split(' ');
  // One word too few, the right words in the wrong order, one word too many and nothing at all.
  for (const wrong of [words.slice(1).join(' '), words.toReversed().join(' '), `${seed} ${words[0]}`, '']) {
    expect(await other.call('restore', wrong, '/support/wrong', 'password', '')).toEqual({
      error: { code: -1, message: 'the recovery phrase is wrong' },
    });
  }
});

test('a wallet file lies at its path, says nothing without the password and is never written over', async () => {
  const { engine, address } = await host.createWallet('first');
  await engine.ask('closeWallet');
  const path = join(host.dataFolder, 'support', 'first');
  const bytes = await readFile(path);
  // The bits for group and others must be off. Windows has no such bits to look at.
  if (process.platform !== 'win32') {
    expect((await stat(path)).mode & 0o077).toBe(0);
  }

  expect(await engine.call('open', '/support/first', 'Password')).toHaveProperty('error');
  expect(await engine.call('open', '/support/none', 'password')).toHaveProperty('error');
  expect(await engine.call('generate', '/support/first', 'password')).toHaveProperty('error');
  // Neither the failed openings nor the attempt to generate a wallet at the same path may have
  // touched the file.
  expect(await readFile(path)).toEqual(bytes);

  await engine.call('open', '/support/first', 'password');
  expect((await engine.ask('getWalletInfo')).wi.address).toBe(address);
  // Flips a single bit. The right password then has to fail too, so damage is noticed and not read
  // as other keys.
  bytes.writeUInt8(bytes.readUInt8(60) ^ 1, 60);
  await writeFile(path, bytes);
  await engine.call('reset');
  expect(await engine.call('open', '/support/first', 'password')).toHaveProperty('error');
});

test('a payment reaches the other wallet, is confirmed and unlocks after ten blocks', async () => {
  const alice = await host.createWallet('alice');
  const bob = await host.createWallet('bob');
  // The amount below is 9,000,000 ZANO and one smallest unit, far above 2^53, so a rounding to a
  // double anywhere on the way would change the last digit. The half ZANO on top pays the fee.
  await host.fund(alice.address, '9000000.5', 'ZANO');
  const amount = 9_000_000_000_000_000_001n;
  const { current_daemon_height: before } = await bob.engine.ask('getWalletStatus');
  const params = transferOf(bob.address, `${amount}`, '', 'for you');
  const { tx_hash } = await alice.engine.invoke('transfer', params);

  expect(await bob.engine.balances()).toEqual({ ZANO: { total: amount, unlocked: 0n } });
  // Bob owns the amount already, but none of it is unlocked, so even a payment of 1 fails.
  expect(await bob.engine.invoke('transfer', transferOf(alice.address, 1))).toHaveProperty('error');
  const subtransfers = [{ amount, asset_id: VerifiedAssets.zano.id, is_income: true }];
  const arrival = { tx_hash, comment: 'for you', fee, remote_addresses: [] };
  const { transfers: waiting } = await bob.engine.invoke('get_recent_txs_and_info3', recent);
  const { current_daemon_height: after } = await bob.engine.ask('getWalletStatus');
  expect(waiting).toMatchObject([{ ...arrival, subtransfers_by_pid: [{ payment_id: '', subtransfers }] }]);
  // A minute may end at any moment.
  expect(waiting[0]?.height).toBe(after === before ? 0 : after);

  // At 20 ms a block, ten blocks take about a fifth of a second, well inside the limit of the
  // wait.
  await host.configure({ blockTime: 20 });
  await vi.waitFor(
    async () => expect(await bob.engine.balances()).toEqual({ ZANO: { total: amount, unlocked: amount } }),
    5000,
  );
  const { transfers: confirmed } = await bob.engine.invoke('get_recent_txs_and_info', recent);
  expect(confirmed).toMatchObject([{ ...arrival, height: expect.any(Number), subtransfers }]);
  const { current_daemon_height: height } = await bob.engine.ask('getWalletStatus');
  // Its own block is the first confirmation, so a payment in block 100 has its tenth in block 109:
  // a difference of 9, not 10.
  expect(height - (confirmed[0]?.height ?? 0)).toBeGreaterThanOrEqual(9);
});

test('an integrated address pays its wallet and names the payment, one in each transaction', async () => {
  const alice = await host.createWallet('alice');
  const bob = await host.createWallet('bob');
  await host.fund(alice.address, '5', 'ZANO');
  const [first, second] = ['0123456789abcdef', 'fedcba9876543210'].map((id) =>
    integratedPracticeAddress(bob.address, id),
  );
  // Both addresses lead to Bob's wallet and differ in the payment id alone, so the refusal comes
  // from the two ids.
  const toBoth = JSON.stringify({
    destinations: [first, second].map((address) => ({ address, amount: 1 })),
    fee,
  });
  expect(await alice.engine.invoke('transfer', toBoth)).toHaveProperty('error');
  await alice.engine.invoke('transfer', transferOf(first ?? '', 7));
  expect((await bob.engine.invoke('get_recent_txs_and_info', recent)).transfers).toMatchObject([
    { payment_id: '0123456789abcdef', subtransfers: [{ amount: 7, is_income: true }] },
  ]);
});

test("a stranger's payment waits for a block, and ten of them unlock it", async () => {
  const { engine, address } = await host.createWallet('first');
  // The dollar asset has 4 decimals, so 2.5 becomes 25,000. The ticker is in small letters on
  // purpose: its case doesn't matter.
  await host.pay({ address, amount: '2.5', ticker: 'tdusd', comment: 'Invoice 42' });
  const subtransfers = [{ amount: 25_000, asset_id: dollar, is_income: true }];
  const arrival = { comment: 'Invoice 42', fee, remote_addresses: [], subtransfers };
  expect((await engine.invoke('get_recent_txs_and_info', recent)).transfers).toMatchObject([arrival]);
  expect(await engine.balances()).toEqual({ tdUSD: { total: 25_000n, unlocked: 0n } });

  await host.configure({ blockTime: 20 });
  const spendable = { tdUSD: { total: 25_000n, unlocked: 25_000n } };
  await vi.waitFor(async () => expect(await engine.balances()).toEqual(spendable), 5000);
  // An address that isn't of a practice wallet gets no practice coins.
  await expect(host.pay({ address: 'ZxReal', amount: '1', ticker: 'ZANO' })).rejects.toThrow(
    'practice wallet',
  );
});

test('the history tells a payment apart from its fee, the newest first and page by page', async () => {
  const { engine, address } = await host.createWallet('first');
  const { address: receiver } = await host.createWallet('second');
  await host.fund(address, '7', 'tdUSD');
  // Three separate coins, as the change of each transfer below stays locked and can't pay for the
  // next one.
  for (let count = 0; count < 3; count += 1) {
    await host.fund(address, '1', 'ZANO');
  }
  await engine.invoke('transfer', transferOf(receiver, 20_000, dollar));
  await engine.invoke('transfer', transferOf(receiver, 5));
  await engine.invoke('transfer', transferOf(address, 5));

  const { transfers, total_transfers } = await engine.invoke('get_recent_txs_and_info', recent);
  // Four fundings and three transfers.
  expect(total_transfers).toBe(7);
  const asset_id = VerifiedAssets.zano.id;
  // The newest comes first. A payment to oneself moves 0, since just the fee is lost; a payment in
  // ZANO shows 5 without the fee; one in another asset lists the fee on a line of its own. The
  // last entry is a funding.
  expect(transfers.slice(0, 4).map(({ subtransfers }) => subtransfers)).toEqual([
    [{ amount: 0, asset_id, is_income: false }],
    [{ amount: 5, asset_id, is_income: false }],
    [
      { amount: 20_000, asset_id: dollar, is_income: false },
      { amount: fee, asset_id, is_income: false },
    ],
    [{ amount: 1_000_000_000_000, asset_id, is_income: true }],
  ]);
  expect(transfers[0]?.employed_entries.spent).toMatchObject([{ index: 0 }]);
  const page = await engine.invoke('get_recent_txs_and_info', { ...recent, offset: 5, count: 10 });
  expect(page.transfers).toEqual(transfers.slice(5));
});

test('a transfer that can not be is refused whole', async () => {
  const { engine, address } = await host.createWallet('first');
  await host.fund(address, '1', 'ZANO');
  // Changes the last character to one that surely differs, so the address keeps its length but is
  // no longer valid.
  const typo = address.replace(/.$/, (last: string) => (last === '1' ? '2' : '1'));
  // In this order: the whole balance, which leaves nothing for the fee; zero, negative and
  // fractional amounts; an unknown asset; a mistyped address; a fee of 1; and no destination.
  const refused = [
    transferOf(address, `${zano}`),
    transferOf(address, 0),
    transferOf(address, -1),
    transferOf(address, 1.5),
    transferOf(address, 1, 'f'.repeat(64)),
    transferOf(typo, 1),
    transferOf(address, 1).replace(`${fee}`, '1'),
    '{"destinations":[],"fee":10000000000}',
  ];
  for (const params of refused) {
    expect(await engine.invoke('transfer', params)).toHaveProperty('error.message');
  }
  const tooMany = JSON.parse(transferOf(address, 1));
  // One more than the 255 that a transfer takes.
  tooMany.destinations = Array(256).fill(tooMany.destinations[0]);
  expect((await engine.invoke('transfer', tooMany)).error.message).toContain('too many transfer outputs');
  expect(await engine.invoke('validate_address', { address })).toEqual({ valid: true });
  expect(await engine.invoke('validate_address', { address: typo })).toEqual({ valid: false });
  // After all these refusals the coin is still there and still unlocked, so none of them held on
  // to it.
  expect(await engine.balances()).toEqual({ ZANO: { total: zano, unlocked: zano } });
});

test('two wallets swap assets by a proposal that works once and only for whom it is meant', async () => {
  const alice = await host.createWallet('alice');
  const bob = await host.createWallet('bob');
  const carol = await host.createWallet('carol');
  await host.fund(alice.address, '5', 'tdUSD');
  await host.fund(alice.address, '1', 'ZANO');
  await host.fund(bob.address, '3', 'ZANO');
  await host.fund(carol.address, '3', 'ZANO');
  // Alice, the initiator, gives 4 dollars and the fee and gets 2 ZANO from Bob.
  const proposal = {
    to_initiator: [{ asset_id: VerifiedAssets.zano.id, amount: 2_000_000_000_000 }],
    to_finalizer: [{ asset_id: dollar, amount: 40_000 }],
    mixins: 15,
    fee_paid_by_a: fee,
    expiration_time: 0,
  };
  const request = { proposal, destination_address: bob.address };
  const { hex_raw_proposal } = await alice.engine.invoke('ionic_swap_generate_proposal', request);
  expect(await bob.engine.invoke('ionic_swap_get_proposal_info', { hex_raw_proposal })).toEqual({ proposal });

  const accept = (engine: ZanoCalls, hex = hex_raw_proposal) =>
    engine.invoke('ionic_swap_accept_proposal', { hex_raw_proposal: hex });
  // The hex hides plain text, so the amount can be raised in it. The changed proposal has to be
  // refused.
  const forged = Buffer.from(
    Buffer.from(hex_raw_proposal, 'hex').toString().replace('40000', '50000'),
  ).toString('hex');
  expect(await accept(bob.engine, forged)).toHaveProperty('error');
  // Carol has 3 ZANO and could afford the swap, so what stops her is that the proposal names Bob.
  expect(await accept(carol.engine)).toHaveProperty('error');
  expect(await accept(bob.engine)).toHaveProperty('result_tx_id');
  // Not a word of money: it isn't Bob's that is missing.
  expect(JSON.stringify(await accept(bob.engine))).toContain('no longer holds');

  // Alice has 5 - 4 = 1 dollar and 1 + 2 - 0.01 = 2.99 ZANO; Bob keeps 3 - 2 = 1 ZANO, as the fee
  // isn't his. Change is locked like any new coin, so nothing is unlocked on either side.
  expect(await alice.engine.balances()).toMatchObject({
    tdUSD: { total: 10_000n, unlocked: 0n },
    ZANO: { total: 2_990_000_000_000n, unlocked: 0n },
  });
  expect(await bob.engine.balances()).toMatchObject({
    tdUSD: { total: 40_000n, unlocked: 0n },
    ZANO: { total: zano, unlocked: 0n },
  });
  const [swap] = (await alice.engine.invoke('get_recent_txs_and_info', recent)).transfers;
  expect(swap?.subtransfers).toEqual([
    { amount: 2_000_000_000_000, asset_id: VerifiedAssets.zano.id, is_income: true },
    { amount: 40_000, asset_id: dollar, is_income: false },
    { amount: fee, asset_id: VerifiedAssets.zano.id, is_income: false },
  ]);
});

test('assets are listed, added and burned, aliases taken once, messages signed', async () => {
  const { engine, address } = await host.createWallet('first');
  await host.fund(address, '2', 'tdUSD');
  // Two coins, one for the fee of the burning and one for that of the alias.
  await host.fund(address, '1', 'ZANO');
  await host.fund(address, '1', 'ZANO');

  const { id: asset_id, ticker, name: full_name, decimals: decimal_point } = VerifiedAssets.btcx;
  await engine.invoke('assets_whitelist_add', { asset_id });
  expect(await engine.invoke('assets_whitelist_add', { asset_id: '0'.repeat(64) })).toHaveProperty('error');
  // The added asset has to be in the wallet after a reset and a new opening, without a call to
  // store it.
  await engine.call('reset');
  await engine.call('open', '/support/first', 'password');
  expect(await engine.invoke('assets_whitelist_get')).toMatchObject({
    global_whitelist: [{ asset_id: dollar, ticker: 'tdUSD', decimal_point: 4 }],
    local_whitelist: [{ asset_id, ticker, full_name, decimal_point }],
  });

  // The engine hasn't started to sync, so the same burning is first refused and then, after
  // `startSync`, taken.
  const burn = { asset_id: dollar, burn_amount: 5_000, native_amount: 0, fee, mixin: 0, service_entries: [] };
  expect(await engine.invoke('burn_asset', burn)).toEqual({
    error: { code: -1, message: 'no connection to the daemon' },
  });
  await engine.startSync();
  expect(await engine.invoke('burn_asset', burn)).toHaveProperty('tx_id');
  expect((await engine.balances()).tdUSD).toEqual({ total: 15_000n, unlocked: 0n });

  const al = { alias: 'practice1', address, tracking_key: '', comment: '' };
  expect(await engine.invoke('register_alias', { al, authority_key: '' })).toHaveProperty('tx_id');
  // A new coin for the fee, so that the second registration fails over the alias and not over
  // money.
  await host.fund(address, '1', 'ZANO');
  expect((await engine.invoke('register_alias', { al, authority_key: '' })).error.message).toBe(
    'the alias is taken',
  );

  // Letters outside ASCII show that the bytes are signed, not the characters. The signature covers
  // their Keccak-256 hash and is checked with the wallet's own spend key.
  const message = Buffer.from('Zażółć');
  const { sig, pkey } = await engine.invoke('sign_message', { buff: message.toString('base64') });
  expect(pkey).toBe((await engine.ask('getWalletInfo')).wi_extended.spend_public_key);
  expect(ed25519.verify(Buffer.from(sig, 'hex'), keccak256(message), Buffer.from(pkey, 'hex'))).toBe(true);
});

test('what is built leaves when it is told to, once, also from an engine that was started anew', async () => {
  const { engine, address, seed } = await host.createWallet('first');
  const { address: payee, engine: receiver } = await host.createWallet('second');
  await host.fund(address, '2', 'ZANO');
  await host.fund(address, '3', 'ZANO');
  const build = (calls: ZanoCalls, amount: bigint) =>
    calls.invoke('build_transaction', `{"method":"transfer","params":${transferOf(payee, `${amount}`)}}`);
  const stateOf = async (calls: ZanoCalls, tx_id: string) =>
    (await calls.invoke('get_transaction_states', { tx_ids: [tx_id] })).transactions[0]?.state;

  // Building sends nothing: the receiver has no coins and the total stays 5. Yet the chosen coins
  // are set aside. With the fee the payment needs 2.01, so the coin of 2 can't cover a second one.
  const first = await build(engine, 2n * zano);
  expect(first).toMatchObject({ tx_id: expect.stringMatching(/^\w{64}$/), fee });
  expect(await receiver.balances()).toEqual({});
  expect(await engine.balances()).toMatchObject({ ZANO: { total: 5n * zano } });
  expect((await build(engine, 2n * zano)).error.message).toBe('not enough money that is unlocked');
  expect(await stateOf(engine, first.tx_id)).toBe('none');

  // The engine forgets what it had in memory, so the blob has to be enough to send the
  // transaction.
  await engine.call('reset');
  await engine.call('open', '/support/first', 'password');
  const { tx_blob } = first;
  const unsent = { outcome: 'unsent', reason: 'no connection to the daemon' };
  expect(await engine.invoke('send_transaction', { tx_blob })).toEqual(unsent);
  // It counts already, so that nobody spends its coins.
  expect(await engine.balances()).toMatchObject({ ZANO: { total: 3n * zano - BigInt(fee) } });
  await engine.startSync();
  // The slow `store` holds up the sending for 200 ms, longer than its limit of 100, so it must not
  // leave any more.
  await host.configure({ delays: { store: 200 } });
  const [, late] = await Promise.all([
    engine.invoke('store', {}),
    engine.invoke('send_transaction', { tx_blob, within_ms: 100 }),
  ]);
  expect(late).toEqual({ outcome: 'unsent', reason: 'its time was over' });
  // Sending the same blob again is accepted too, but pays once: the receiver ends up with 2 ZANO,
  // not 4.
  for (let attempt = 0; attempt < 2; attempt += 1) {
    const params = { tx_blob, within_ms: 60_000 };
    expect(await engine.invoke('send_transaction', params)).toEqual({ outcome: 'accepted' });
  }
  expect(await receiver.balances()).toMatchObject({ ZANO: { total: 2n * zano } });
  expect(await stateOf(engine, first.tx_id)).toMatch(/pool|block/);
  // Swaps one hex digit for another, so the blob is still hex of the same length.
  const damaged = `${tx_blob.slice(0, 60)}${tx_blob[60] === '1' ? '2' : '1'}${tx_blob.slice(61)}`;
  expect(await engine.invoke('send_transaction', { tx_blob: damaged })).toHaveProperty('error');

  // The same phrase in a second engine owns the same coins. It doesn't know what the first engine
  // set aside and spends the coin, which makes the built transaction void for good.
  const rival = await build(engine, zano);
  const other = await host.startEngine();
  await host.configure({ scanSpeed: 1e9 });
  await other.call('restore', seed, '/support/third', 'password', '');
  await other.startSync();
  await other.invoke('transfer', transferOf(payee, `${zano}`));
  expect(await stateOf(engine, rival.tx_id)).toBe('void');
  expect(await engine.invoke('send_transaction', { tx_blob: rival.tx_blob })).toMatchObject({
    outcome: 'refused',
  });
  // Keeping none lets go of the void transaction, after which both engines count the same balance.
  await engine.invoke('keep_transactions', { tx_blobs: [] });
  expect((await engine.balances()).ZANO).toEqual((await other.balances()).ZANO);
});
