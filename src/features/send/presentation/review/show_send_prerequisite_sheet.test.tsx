// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { SaplingParamsPrerequisite } from '#/core/wallet/send_prerequisite';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { showRouter } from '#/features/home/testing/show_router';
import type { Router } from '#/toolkit/navigation/router';
import { showDialog } from '#/toolkit/overlays/show_dialog';
import { newSend } from '../../testing/new_send';
import type { SendBloc } from '../send_bloc';
import {
  SendAmountChanged,
  SendConfirmed,
  SendDestinationChanged,
  SendReviewRequested,
  SendStarted,
} from '../send_event';
import { showSendPrerequisiteSheet } from './show_send_prerequisite_sheet';

const { zcash } = CoinType;
/**
 * Zero milliseconds still run the timers that are due and let pending promises go on. Inside act,
 * React has rendered the outcome before the next expectation reads the page.
 */
const pass = () => act(async () => void (await vi.advanceTimersByTimeAsync(0)));

let app: ReturnType<typeof newSend>;
let send: SendBloc;
let router: Router;

/** A confirmed payment to an address that the device can't prove anything to yet. */
beforeEach(async () => {
  vi.useFakeTimers();
  app = newSend(zcash);
  app.wallet.setBalance(10n ** 9n);
  app.wallet.prerequisite = new SaplingParamsPrerequisite({ reason: 'paysSaplingAddress' });
  app.wallet.emit(SyncedSyncStatus.instance);
  send = app.open();
  send.add(new SendStarted());
  await pass();
  send.add(new SendAmountChanged({ amount: '2' }));
  send.add(new SendDestinationChanged({ destination: sampleAddresses.zcash }));
  send.add(new SendReviewRequested());
  await pass();
  router = showRouter();
  // Each test therefore starts with the sheet already open over the page.
  await confirm();
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/** As the page does it. */
async function confirm(): Promise<void> {
  send.add(new SendConfirmed());
  // The prompt is up as soon as the event is added, with no await in between. The sheet needs
  // that: it closes itself when it finds no prompt in the state.
  expect(send.state.prerequisitePrompt).toBe(true);
  await act(async () => void showSendPrerequisiteSheet(router, send));
}

/**
 * The first route is the page itself, so an empty list means that nothing lies above it.
 */
const openSheets = () => router.routes.slice(1).map(({ spec }) => spec.name);
const goBack = () => act(async () => void router.maybePop());
/** In the last one that was opened: those before it may still be on their way out. */
const press = (key: string) => fireEvent.click(screen.getAllByTestId(key).at(-1) ?? document.body);

test('a system back is "Not now", and the next confirmation asks again', async () => {
  expect(screen.getByTestId('send_prerequisite_body').textContent).toContain('(about 52 MB)');
  // The sheet's pop scope refuses the pop and adds SendPrerequisiteDeclined instead. The sheet
  // closes because the state then drops the prompt, not because of the back itself.
  await goBack();
  expect(openSheets()).toEqual([]);
  expect(send.state).toMatchObject({ prerequisitePrompt: false, status: 'review' });
  await confirm();
  press('send_prerequisite_not_now');
  await pass();
  expect(openSheets()).toEqual([]);
});

test('nothing calls the download off; the sheet then closes itself and nothing that lies above it', async () => {
  const download = app.wallet.holdNext('fulfilPrerequisite');
  press('send_prerequisite_download');
  await pass();
  // The same back sends a decline here too, but a running download ignores it, so the prompt and
  // the sheet stay.
  await goBack();
  expect(screen.getByTestId('send_prerequisite_download').textContent).toBe('Downloading…');
  expect(screen.queryByTestId('send_prerequisite_not_now')).toBeNull();

  // With a dialog on top, closing whatever is uppermost would take the wrong route. The sheet has
  // to close its own.
  await act(async () => void showDialog(router, () => 'Something else', { label: 'Something else' }));
  download.resolve();
  await pass();
  expect(send.state.status).toBe('success');
  expect(openSheets()).toEqual(['Something else']);
});

test('the sheet goes with its payment when the app locks', async () => {
  // No decline is sent here: the sheet is bound to the life of the bloc by useCloseWith.
  await act(async () => send.close());
  expect(openSheets()).toEqual([]);
});
