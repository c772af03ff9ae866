// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { DappMessageRequest } from '../../frame/provider_requests';
import { readableMessageOf } from '../../frame/readable_message';
import { CompanionSpendRequest } from '../../zano/companion_requests';
import { TronSignView } from './tron/tron_common_views';
import { CompanionSpendView } from './zano/companion_spend_view';

afterEach(cleanup);

const host = 'shop.example';
const signIn = (site: string) => `${site} wants you to sign in with your TRON account:\nTMHPT`;

test.each([
  ['for another site', signIn('bank.example'), true],
  ['for another site, with a control character', `${signIn('https://bank.example')}\u0001`, true],
  ['for this site', signIn('Shop.example'), false],
  ['in the middle of a text', `Hello!\n${signIn('bank.example')}`, false],
])('warns of a sign-in %s: %s', (_, text, isWarned) => {
  const requester = { tabId: '', host, address: '' };
  const message = readableMessageOf(new TextEncoder().encode(text));
  const spending = { kind: 'messageSign', message: text, isSignIn: false } as const;
  const { container } = render(
    <>
      <TronSignView request={new DappMessageRequest(requester, message)} onAnswer={() => {}} />
      <CompanionSpendView request={new CompanionSpendRequest(requester, spending)} onAnswer={() => {}} />
    </>,
  );
  const warnings = [...container.querySelectorAll('[data-key$="_domain_mismatch"]')];
  const warning = expect.stringMatching(/^This sign-in message is for bank.example, not shop.example\./);
  expect(warnings.map(({ textContent }) => textContent)).toEqual(isWarned ? [warning, warning] : []);
});
