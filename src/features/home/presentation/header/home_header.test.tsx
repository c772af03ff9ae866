// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { HomeHeader } from './home_header';

// An earlier header left in the document would add its buttons to those that getAllByRole finds.
afterEach(cleanup);

/** Taps everything that the header offers; gives what was reached and the reasons of the rest. */
function tapAll(changes: Partial<ComponentProps<typeof HomeHeader>>) {
  const reached: string[] = [];
  const log = (name: string) => () => void reached.push(name);
  render(
    <HomeHeader
      coin={CoinType.zano}
      offline={false}
      hidden={false}
      total="$1,204.50"
      lockedBalance={null}
      sync={{
        status: SyncedSyncStatus.instance,
        connection: 'answering',
        eta: null,
        displayProgress: null,
        walletName: 'Savings',
        aliasHandle: null,
      }}
      actions={{
        toggleHidden: log('eye'),
        send: log('send'),
        receive: log('receive'),
        swap: log('swap'),
        scan: log('scan'),
        openSettings: log('settings'),
        openSyncDetails: log('sync'),
        openLockedBalance: log('lock'),
        openDapps: log('dApps'),
      }}
      {...changes}
    />,
  );
  // They come in document order, which is why the expected names are listed from the top of the
  // header to the bottom.
  const buttons = screen.getAllByRole<HTMLButtonElement>('button');
  for (const button of buttons) {
    // Disabled buttons are clicked as well: React does not call their handler, so they stay out of
    // the reached names.
    fireEvent.click(button);
  }
  // A button with only an icon has its label as title, not a reason. Its text is empty, so it
  // would give an empty string here.
  const reasons = buttons
    .filter(({ disabled }) => disabled)
    .map(({ title, textContent }) => textContent && title);
  return { reached, reasons };
}

const connection = 'Needs a connection';

// Offline, the pill without a tap replaces the sync chip, and send and swap are both disabled,
// hence the same reason twice. The lock is in neither list, as there is no locked balance.
test.each([
  ['online', {}, ['sync', 'dApps', 'settings', 'eye', 'send', 'receive', 'swap', 'scan'], []],
  ['offline', { offline: true }, ['dApps', 'settings', 'eye', 'receive', 'scan'], [connection, connection]],
])('what can be done %s', (_, changes, reached, reasons) => {
  expect(tapAll(changes)).toEqual({ reached, reasons });
});

// Hiding wins over a missing total: the dots show even where the amount is null.
test.each([
  [{ hidden: true, total: null }, '••••••'],
  [{ hidden: true }, '••••••'],
  [{}, '$1,204.50'],
  [{ total: null }, ''],
])('with %j the total reads "%s"', (changes, text) => {
  tapAll(changes);
  expect(document.querySelector('[data-key="home_total_balance"]')?.textContent).toBe(text);
});

test('a total whose prices do not come is given up', () => {
  // Has to come before the header is rendered, so that the wait for the prices runs on the fake
  // clock.
  vi.useFakeTimers();
  tapAll({ total: null });
  act(() => void vi.advanceTimersByTime(10_000));
  expect(document.querySelector('[data-key="home_total_balance"]')?.textContent).toBe(
    'Prices are missing right now',
  );
  vi.useRealTimers();
});
