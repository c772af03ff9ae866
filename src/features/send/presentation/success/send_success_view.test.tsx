// @vitest-environment happy-dom

import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Env } from '#/config/env';
import { CoinType } from '#/core/coins/coin_type';
import { sampleContact } from '#/core/contacts/testing/sample_contacts';
import { SendMessages } from '#/l10n/send_messages';
import { deviceToken } from '#/platform/device';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { RootView } from '#/toolkit/navigation/root_view';
import { Router } from '#/toolkit/navigation/router';
import { tap } from '#/toolkit/navigation/testing/tap';
import { RouterContext } from '#/toolkit/navigation/use_router';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { initSampleWallet } from '../../testing/init_sample_wallet';
import { sampleSent } from '../../testing/sample_send_state';
import type { SendState } from '../send_state';
import { SendSuccessView } from './send_success_view';

const { bitcoin, monero, solana } = CoinType;
const hashes = ['a', 'b', 'c'].map((digit) => digit.repeat(64));

let device: FakeDevice;
let snackBars: SnackBars;

beforeEach(() => {
  vi.useFakeTimers();
  device = createFakeDevice();
  snackBars = new SnackBars();
  sl.registerSingleton(deviceToken, device);
  sl.registerSingleton(snackBarsToken, snackBars);
  initSampleWallet('Everyday wallet', [sampleContact(bitcoin, { name: 'Bob' })]);
});
afterEach(async () => {
  cleanup();
  sl.reset();
  vi.useRealTimers();
  await Env.load(async () => '');
});

async function show(state: SendState): Promise<void> {
  const build = () => <SendSuccessView state={state} add={() => {}} />;
  const router = new Router({ routes: [{ path: '/', name: 'send', build }], buildError: () => null });
  router.go('/');
  await act(async () =>
    render(
      <RouterContext value={router}>
        <RootView />
      </RouterContext>,
    ),
  );
}

test('a payment in several transactions: the first one is opened, all of them are shared', async () => {
  await Env.load(async () => 'XMR_EXPLORER_HOST=blocks.example');
  await show(sampleSent(monero).copyWith({ txHash: hashes.join(';') }));
  expect(screen.getAllByTestId('send_success_hash')).toHaveLength(3);
  expect(screen.getByText(SendMessages.sendTxSplitNote(3))).not.toBeNull();
  const links = hashes.map((hash) => `https://blocks.example/tx/${hash}`);
  await tap('send_success_explorer');
  expect(device.links.opened).toEqual(links.slice(0, 1));
  await tap('send_success_share');
  expect(device.shareSheet.requests).toMatchObject([
    { text: links.join('\n'), subject: 'Monero transaction' },
  ]);
});

test('without an explorer no dead page is opened, and no dead link handed out', async () => {
  await show(sampleSent(monero).copyWith({ txHash: hashes[0] }));
  await tap('send_success_explorer');
  expect(device.links.opened).toEqual([]);
  expect(snackBars.current?.message).toBe(SendMessages.noExplorer('Monero'));
  await tap('send_success_share');
  expect(device.shareSheet.requests).toMatchObject([{ text: hashes[0] }]);
});

test('"Copied" stands for a moment after the last copy', async () => {
  await show(sampleSent(monero).copyWith({ txHash: hashes[0] }));
  const shown = () => screen.getByTestId('send_success_copy_hash').querySelector('[data-shown="true"]');
  await tap('send_success_copy_hash');
  await act(async () => void (await vi.advanceTimersByTimeAsync(1_000)));
  await tap('send_success_copy_hash');
  await act(async () => void (await vi.advanceTimersByTimeAsync(1_799)));
  expect([device.clipboard.text, shown()?.textContent]).toEqual([hashes[0], SendMessages.copied]);
  await act(async () => void (await vi.advanceTimersByTimeAsync(1)));
  expect(shown()?.textContent).toBe(SendMessages.copy);
});

test('whoever is no contact can become one', async () => {
  await show(sampleSent(solana));
  expect(screen.queryByTestId('send_success_save_recipient')).not.toBeNull();
  cleanup();
  await show(sampleSent(bitcoin));
  expect(screen.getByTestId('send_success_recipient_name').textContent).toBe('Bob');
  expect(screen.queryByTestId('send_success_save_recipient')).toBeNull();
});
