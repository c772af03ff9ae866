// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { RecipientField } from './recipient_field';

afterEach(cleanup);

// Capitals and a leading space don't keep a link from being one. "Address: payee" is none because
// a space follows the colon.
test.each([
  ['solana:payee?amount=5&memo=Order', true],
  [' BITCOIN:BC1Q', true],
  ['payee', false],
  ['@alice', false],
  ['Address: payee', false],
])('%s is taken as a link: %s', (text, isLink) => {
  const onLinkPasted = vi.fn();
  render(<RecipientField text="" hint="" onTyped={() => {}} onLinkPasted={onLinkPasted} onDone={() => {}} />);
  const isLeftToTheField = fireEvent.paste(screen.getByRole('textbox'), {
    clipboardData: { getData: () => text },
  });
  // fireEvent gives false once the default is prevented: a link is kept from the field and
  // reported once, other text neither.
  expect([isLeftToTheField, onLinkPasted.mock.calls]).toEqual([!isLink, isLink ? [[text]] : []]);
});
