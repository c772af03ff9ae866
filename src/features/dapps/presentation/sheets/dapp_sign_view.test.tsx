// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { DappMessageRequest } from '../../frame/provider_requests';
import { readableMessageOf } from '../../frame/readable_message';
import { TronSignView } from './tron/tron_common_views';

afterEach(cleanup);

const host = 'shop.example';
const signIn = (site: string) => `${site} wants you to sign in with your TRON account:\nTMHPT`;

test.each([
  ['for another site', signIn('bank.example'), true],
  ['for another site, with a control character', `${signIn('https://bank.example')}\u0001`, true],
  ['for this site', signIn('Shop.example'), false],
  ['in the middle of a text', `Hello!\n${signIn('bank.example')}`, false],
])('warns of a sign-in %s: %s', (_, text, isWarned) => {
  const message = readableMessageOf(new TextEncoder().encode(text));
  const request = new DappMessageRequest({ tabId: '', host, address: '' }, message);
  const { container } = render(<TronSignView request={request} onAnswer={() => {}} />);
  const warning = container.querySelector('[data-key="tron_sign_domain_mismatch"]')?.textContent;
  expect(warning?.startsWith('This sign-in message is for bank.example, not shop.example.')).toBe(
    isWarned || undefined,
  );
});
