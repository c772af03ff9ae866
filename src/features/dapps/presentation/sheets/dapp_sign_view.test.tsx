// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { DappMessageRequest } from '../../frame/provider_requests';
import { readableMessageOf } from '../../frame/readable_message';
import { CompanionSpendRequest } from '../../zano/companion_requests';
import { TronSignView } from './tron/tron_common_views';
import { CompanionSpendView } from './zano/companion_spend_view';

// Takes down what a test rendered, so that the next one starts with an empty document.
afterEach(cleanup);

const host = 'shop.example';

/**
 * Renders the same text in two sheets, that of Tron and that of Zano, since both have to warn
 * alike. isSignIn reaches the Zano request alone.
 */
function show(text: string, isSignIn = false) {
  const requester = { tabId: '', host, address: '' };
  const message = readableMessageOf(new TextEncoder().encode(text));
  const spending = { kind: 'messageSign', message: text, isSignIn } as const;
  const { container } = render(
    <>
      <TronSignView request={new DappMessageRequest(requester, message)} onAnswer={() => {}} />
      <CompanionSpendView request={new CompanionSpendRequest(requester, spending)} onAnswer={() => {}} />
    </>,
  );
  // Gives the texts of the matches in document order, so what Tron's sheet says comes first.
  return (selector: string) =>
    [...container.querySelectorAll(selector)].map(({ textContent }) => textContent);
}

/**
 * The first line names the site that the sign-in is for, which the warning compares with the host.
 */
const signIn = (site: string) => `${site} wants you to sign in with your TRON account:\nTMHPT`;

// The host's case doesn't matter: "Shop.example" counts as shop.example. Nor does a sign-in that
// begins after other text bring the warning.
test.each([
  ['for another site', signIn('bank.example'), true],
  ['for another site, with a control character', `${signIn('https://bank.example')}\u0001`, true],
  ['for this site', signIn('Shop.example'), false],
  ['in the middle of a text', `Hello!\n${signIn('bank.example')}`, false],
])('warns of a sign-in %s: %s', (_, text, isWarned) => {
  const warning = expect.stringMatching(/^This sign-in message is for bank.example, not shop.example\./);
  // Two warnings are expected, one from each sheet.
  expect(show(text)('[data-key$="_domain_mismatch"]')).toEqual(isWarned ? [warning, warning] : []);
});

test('whoever signs a message reads what a signature can do, and whether anybody can read the message', () => {
  // Called three times within one test, while afterEach cleans up only at its end, hence the
  // cleanup here.
  const warningsOf = (...[text, isSignIn]: Parameters<typeof show>) => {
    cleanup();
    return show(text, isSignIn)('[data-kind="note"]');
  };
  const { trustWarning, unseenSignature } = AccountDappMessages;
  // 16 characters, too short for the 65 from which a text counts as written for programs. Repeated
  // five times it has 80, and Tron's sheet changes its warning.
  const code = 'c8d5a65e2234f55d';
  expect(warningsOf(code)).toEqual([trustWarning, DappMessages.signWarning]);
  expect(warningsOf(code.repeat(5))).toEqual([unseenSignature, DappMessages.signWarning]);
  // It was found to be for this site and wallet.
  expect(warningsOf(signIn(host), true)).toEqual([trustWarning]);
});
