// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { deviceToken } from '#/platform/device';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { SeedSection } from './seed_section';

// It measures its words, which takes a real browser.
vi.mock('./seed_grid', () => ({ SeedGrid: () => null }));

// The button's messages are read back through the locator, so each test starts with a holder that
// has none yet.
beforeEach(() => sl.registerSingleton(snackBarsToken, new SnackBars()));
// The order matters: the section is unmounted first, and the messages are cleared while the
// locator can still find their holder.
afterEach(() => {
  cleanup();
  sl.get(snackBarsToken).clear();
  sl.reset();
});

test.each([
  [true, 1, 'Recovery phrase copied to clipboard'],
  [false, 0, 'Something went wrong. Please try again.'],
])('the phrase counts as copied only when the device took it: %s', async (isTaken, reports, message) => {
  const device = createFakeDevice();
  const copy = vi.fn((_: unknown) => isTaken);
  // What this channel method returns is the device's answer, so true and false choose between the
  // two rows of the table.
  device.channels.methods.set('doz.iredarezavovi.ziv/sensitive_clipboard', { copy });
  sl.registerSingleton(deviceToken, device);
  const onCopied = vi.fn();
  render(<SeedSection words={['zoo', 'zoo', 'wrong']} isMasked onToggle={() => {}} onCopied={onCopied} />);
  // The click only starts the copying; awaiting an async act lets the answer arrive before
  // anything is checked.
  await act(async () => screen.getByText('Copy phrase').click());
  expect(copy).toHaveBeenCalledWith({ text: 'zoo zoo wrong' });
  expect(onCopied).toHaveBeenCalledTimes(reports);
  expect(sl.get(snackBarsToken).current).toMatchObject({ message });
});

test('who shows and hides the phrase with keys goes on with them, and nobody begins there', () => {
  const section = (isMasked: boolean) => (
    <SeedSection words={['zoo']} isMasked={isMasked} onToggle={() => {}} onCopied={() => {}} />
  );
  const { rerender } = render(section(true));
  // Focus is read before and after each change. At first it is on the body, as mounting masked
  // moves nothing; unmasking moves it to the masking button, and masking again to the veil.
  const seen = [false, true].map((isMasked) => {
    const { activeElement: before } = document;
    rerender(section(isMasked));
    return [before?.localName, document.activeElement?.getAttribute('data-key')];
  });
  expect(seen).toEqual([
    ['body', 'seed_view_mask_seed'],
    ['button', 'seed_view_reveal_phrase'],
  ]);
});
