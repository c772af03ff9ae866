// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { WalletFailure } from '#/core/error/failures';
import type { ConnectionTrouble } from '#/core/session/use_connection_trouble';
import { groupActivity } from '#/core/wallet/group_activity';
import { ConnectingSyncStatus } from '#/core/wallet/sync_status';
import { sl } from '#/toolkit/locator';
import { initSampleAssets } from '../testing/sample_activity';
import { sampleHistoryState } from '../testing/sample_history_state';
import type { HistoryState } from './history_state';
import { HistoryView, type SearchTexts } from './history_view';

const now = new Date(2026, 2, 10, 12);
const actions = {
  retry: vi.fn(),
  refresh: vi.fn(async () => {}),
  loadOlder: vi.fn(),
  open: vi.fn(),
  receive: vi.fn(),
};
beforeEach(() => {
  vi.clearAllMocks();
  initSampleAssets();
});
afterEach(() => {
  vi.useRealTimers();
  cleanup();
  sl.reset();
});

const nothingKnown: SearchTexts = { recipients: new Map(), notes: new Map() };

function show(state: HistoryState, coin: CoinType, searchTexts = nothingKnown, trouble?: ConnectionTrouble) {
  return render(view(state, coin, searchTexts, trouble));
}

function view(state: HistoryState, coin: CoinType, searchTexts = nothingKnown, trouble?: ConnectionTrouble) {
  return (
    <HistoryView
      coin={coin}
      state={state}
      searchTexts={searchTexts}
      trouble={trouble ?? null}
      now={now}
      actions={actions}
    />
  );
}
const rows = () => [...document.querySelectorAll<HTMLElement>('[data-key^="tx_row_"]')];
const search = (text: string) => fireEvent.change(screen.getByRole('textbox'), { target: { value: text } });

describe.each(CoinType.values)('$name', (coin) => {
  const state = sampleHistoryState(coin, now);
  const items = groupActivity(state.transfers);

  test('each row opens its transaction', () => {
    show(state, coin);
    expect(rows()).toHaveLength(items.length);
    rows().at(-1)?.click();
    expect(actions.open).toHaveBeenCalledWith(items.at(-1));
  });

  test('a row is found by its id, its recipient, the name they have here, and the note', () => {
    const [, sent] = items;
    const txId = sent?.transfer.txId ?? '';
    const recipient = {
      recipientAddress: 'Zx77abc',
      recipientAlias: 'wilhelmina',
      contactLabel: 'Grandmother @wilhelmina',
    };
    const notes = new Map([[txId, 'Birthday present']]);
    show(state, coin, { recipients: new Map([[txId, recipient]]), notes });
    expect(screen.queryByText(/Birthday/)).toBeNull();
    for (const text of [
      txId.slice(-20).toUpperCase(),
      'zX77',
      ' WILHEL',
      '@wilhelmina',
      'grandm',
      'present ',
    ]) {
      search(text);
      expect(rows()).toHaveLength(1);
      expect(screen.getByText(/Birthday present/)).toBeTruthy();
    }
    search('nobody');
    expect(rows()).toHaveLength(0);
    expect(screen.getByText('No activity yet')).toBeTruthy();
    search('  ');
    expect(rows()).toHaveLength(items.length);
  });
});

test.each([
  [0n, undefined],
  [5n * 10n ** 11n, '-0.5 ZANO'],
])('what was never sent and would have moved %i tells as much', (amount, text) => {
  const { zano } = CoinType;
  const state = sampleHistoryState(zano, now);
  const transfers = state.transfers
    .slice(0, 1)
    .map((transfer) =>
      transfer.copyWith({ assetId: '', amount, incoming: false, purpose: 'failed', feeAtomic: 0n }),
    );
  show(state.copyWith({ transfers }), zano);
  expect(screen.getByText('Not sent')).toBeTruthy();
  expect(rows()[0]?.querySelector<HTMLElement>('[data-text]')?.dataset.text).toBe(text);
});

const failure = new WalletFailure('the engine is busy');
const scroll = () => {
  for (let element = rows()[0]?.parentElement; element; element = element.parentElement) {
    fireEvent.scroll(element);
  }
};

test('older rows come when the end is near, but not into a search', () => {
  const { zano } = CoinType;
  show(sampleHistoryState(zano, now).copyWith({ hasReachedEnd: false }), zano);
  // There is room for more before anybody scrolls.
  expect(actions.loadOlder).toHaveBeenCalledTimes(1);
  scroll();
  expect(actions.loadOlder).toHaveBeenCalledTimes(2);
  search('c0ffee');
  scroll();
  expect(actions.loadOlder).toHaveBeenCalledTimes(2);
});

test('after a failure the list asks for older rows when the user scrolls on or says so, and never by itself', () => {
  vi.useFakeTimers();
  const { zano } = CoinType;
  const state = sampleHistoryState(zano, now).copyWith({ hasReachedEnd: false });
  const { rerender } = show(state.copyWith({ status: 'loadingMore' }), zano);
  rerender(view(state.copyWith({ failure }), zano));
  const row = rows()[0] as HTMLElement;
  scroll();
  fireEvent.wheel(row);
  expect(actions.loadOlder).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1_000);
  scroll();
  expect(actions.loadOlder).not.toHaveBeenCalled();
  fireEvent.wheel(row);
  expect(actions.loadOlder).toHaveBeenCalledTimes(1);
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }));
  expect(actions.loadOlder).toHaveBeenCalledTimes(2);

  rerender(view(state.copyWith({ status: 'refreshing' }), zano));
  rerender(view(state, zano));
  expect(actions.loadOlder).toHaveBeenCalledTimes(3);
  expect(screen.queryByRole('button', { name: 'Try again' })).toBeNull();
});

test('why the rows stand still is said until a read went well, and not for older rows', () => {
  const { zano } = CoinType;
  const state = sampleHistoryState(zano, now);
  const { rerender } = show(state, zano);
  const isSaidAfter = (changes: Partial<HistoryState>) => {
    rerender(view(state.copyWith(changes), zano));
    return screen.queryByText(/Something went wrong/) !== null;
  };
  expect(isSaidAfter({ status: 'refreshing' })).toBe(false);
  expect(isSaidAfter({ failure })).toBe(true);
  expect(isSaidAfter({ status: 'refreshing' })).toBe(true);
  expect(isSaidAfter({ failure: new WalletFailure('another') })).toBe(true);
  expect(isSaidAfter({ status: 'refreshing' })).toBe(true);
  expect(isSaidAfter({})).toBe(false);
  expect(isSaidAfter({ status: 'loadingMore' })).toBe(false);
  expect(isSaidAfter({ failure })).toBe(false);
});

test('the first sync covers the rows, unless no end of it is in sight', () => {
  const { zano } = CoinType;
  const state = sampleHistoryState(zano, now).copyWith({
    hasSyncedOnce: false,
    syncStatus: new ConnectingSyncStatus(),
  });
  show(state, zano);
  expect(screen.getByText('Syncing your wallet')).toBeTruthy();
  expect(screen.getByText(/^Connected to/).style.visibility).toBe('hidden');
  cleanup();
  show(state, zano, nothingKnown, 'unreachable');
  expect(screen.queryByText('Syncing your wallet')).toBeNull();
  expect(screen.getByText(/The Zano network can't be reached/)).toBeTruthy();
});

test('a wallet that can not be read without its network is not to blame', () => {
  const failure = new WalletFailure('unavailable while recovery scans');
  const state = sampleHistoryState(CoinType.zano, now).copyWith({ status: 'error', transfers: [], failure });
  show(state, CoinType.zano, nothingKnown, 'offline');
  expect(screen.getByText(/You're offline/)).toBeTruthy();
  cleanup();
  show(state, CoinType.zano);
  expect(screen.getByText(/Something went wrong with your wallet/)).toBeTruthy();
});
