import { expect, test } from 'vitest';
import { SendMessages } from '#/l10n/send_messages';
import { SendConfirmationProgress } from '../../domain/send_confirmation_progress';
import { settlementText } from './settlement_text';

const { fullyConfirmed, sendSettlesIn, settlesAnyMoment, settlesUnderMinute } = SendMessages;

test.each([
  ['one block of 120 s, sampled 90 s ago', 9, 90, settlesAnyMoment],
  ['61 s ago', 9, 61, settlesUnderMinute],
  ['60 s ago', 9, 60, sendSettlesIn(1)],
  ['1 s ago', 9, 1, sendSettlesIn(1)],
  ['just now', 9, 0, sendSettlesIn(2)],
  ['the block is late', 9, 5_000, settlesAnyMoment],
  ['not in a block yet', 0, 0, null],
  ['all there', 10, 0, fullyConfirmed],
])('%s', (_, confirmations, secondsAgo, expected) => {
  const sampledAt = new Date(2026, 0, 1);
  const progress = new SendConfirmationProgress({
    confirmations,
    sampledAt,
    target: 10,
    secondsPerBlock: 120,
  });
  expect(settlementText(progress, new Date(sampledAt.getTime() + secondsAgo * 1000))).toBe(expected);
});

test('where nothing has to be waited for there is nothing to say', () => {
  const progress = { confirmations: 0, target: 0, sampledAt: new Date(), secondsPerBlock: 600 };
  expect(settlementText(new SendConfirmationProgress(progress), new Date())).toBeNull();
});
