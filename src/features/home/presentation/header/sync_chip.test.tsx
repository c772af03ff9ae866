// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FailedSyncStatus, SyncedSyncStatus, SyncingSyncStatus } from '#/core/wallet/sync_status';
import { SyncChip, type SyncChipProps } from './sync_chip';

const failed = new FailedSyncStatus();
const synced = SyncedSyncStatus.instance;
/**
 * With a target of 100 the current block is also the percentage: 50 reads "Syncing… 50%".
 */
const syncing = (current = 50) => new SyncingSyncStatus({ current, target: 100 });

// The fake clock must be in place before a chip is rendered, or its four seconds would run in real
// time.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/** The chip of a wallet, and what it reads after each further change. */
function show(first: Partial<SyncChipProps>) {
  const props = {
    connection: null,
    eta: null,
    displayProgress: null,
    walletName: 'Savings',
    aliasHandle: null,
  };
  const { container, rerender } = render(<SyncChip {...props} status={synced} {...first} />);
  // Looks the chip up anew on each call. An empty string can mean a chip without text or no chip
  // at all.
  const text = () => container.querySelector('[data-key="home_sync_chip"]')?.textContent ?? '';
  return {
    text,
    /** To who can't see it. */
    said: () => container.querySelector('[role="status"]')?.textContent,
    // Starts from the defaults again, not from the last props: whatever a call leaves out goes
    // back to its default, and the status to synced.
    change: (next: Partial<SyncChipProps>) => {
      rerender(<SyncChip {...props} status={synced} {...next} />);
      return text();
    },
    // Runs inside act, so that what the timers change is drawn before the text is read.
    wait: (ms: number) => {
      act(() => void vi.advanceTimersByTime(ms));
      return text();
    },
  };
}

test('a wallet that has caught up says so for four seconds and then shows its name', () => {
  const chip = show({ status: syncing() });
  expect(chip.text()).toBe('Syncing… 50%');
  // The progress is not announced; only the end of the sync is.
  expect(chip.said()).toBe('');
  expect(chip.change({ status: synced })).toBe('Synced');
  expect(chip.said()).toBe('Synced');
  expect(chip.wait(3_999)).toBe('Synced');
  expect(chip.wait(1)).toBe('Savings');
});

test('a new block in those four seconds starts them anew', () => {
  const chip = show({ status: syncing() });
  chip.change({ status: synced });
  chip.wait(3_000);
  expect(chip.change({ status: syncing(99) })).toBe('Syncing… 99%');
  // Five seconds have passed since the first "Synced", so its four seconds would be over by now.
  // The three that follow the second sync still read "Synced", which shows that the count began
  // again.
  expect(chip.wait(2_000)).toBe('Syncing… 99%');
  chip.change({ status: synced });
  expect(chip.wait(3_000)).toBe('Synced');
});

// No status changes here, so startBusy alone decides between the two texts.
test('a wallet that was synced from the start says so only in the first picture of the home', () => {
  expect(show({ startBusy: true }).text()).toBe('Synced');
  expect(show({ startBusy: false }).text()).toBe('Savings');
});

test('a failure stays in sight until it is over, and then the name shows at once', () => {
  const chip = show({ status: syncing() });
  expect(chip.change({ status: failed })).toBe('!Sync failed');
  expect(chip.wait(10_000)).toBe('!Sync failed');
  expect(chip.said()).toBe('');
  // After a failure the four seconds of "Synced" are skipped in the visible text, yet the hidden
  // status still announces it. The "!" in the texts above is the sign before the words.
  expect(chip.change({ status: synced })).toBe('Savings');
  expect(chip.said()).toBe('Synced');
});

// A handle is trimmed, and a blank one gives way to the wallet's name. An override label wins over
// a failure, and an unreachable node wins over a sync that seems to go on.
test.each<[Partial<SyncChipProps>, string]>([
  [{ aliasHandle: ' @satoshi ' }, '@satoshi'],
  [{ aliasHandle: '  ' }, 'Savings'],
  [{ aliasHandle: '', walletName: ' ' }, ''],
  [{ status: failed, overrideLabel: 'Opening wallet…' }, 'Opening wallet…'],
  [{ status: syncing(), connection: 'unreachable' }, '!Sync failed'],
  [{ connection: 'behind' }, '!Node is behind'],
])('%j shows "%s"', (props, text) => {
  expect(show(props).text()).toBe(text);
});
