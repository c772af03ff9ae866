// @vitest-environment happy-dom
import { act, render } from '@testing-library/react';
import { expect, test } from 'vitest';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { DeletingWalletOverlay } from './deleting_wallet_overlay';

// The button is a sibling of the overlay and stands for whatever page lies below it.
test('while a wallet is being deleted nothing below can be reached', () => {
  const session = new WalletSessionManager();
  const { container } = render(
    <>
      <button type="button">Send</button>
      <DeletingWalletOverlay session={session} />
    </>,
  );
  const button = container.querySelector('button');
  // `act` lets the render that the session's change causes finish before the checks.
  act(() => session.beginDeleting('zano_1'));
  expect(container.querySelector('[data-key="deleting_wallet_overlay"]')?.textContent).toBe(
    'Deleting wallet…',
  );
  // Inert keeps the button in the DOM but out of reach of clicks and focus.
  expect(button?.inert).toBe(true);
  act(() => session.endDeleting());
  // The button's markup is all that is left, so the overlay has removed its own elements.
  expect(container.innerHTML).toBe(button?.outerHTML);
  expect(button?.inert).toBe(false);
});
