/*
 * Checks which words a sign-in mismatch gets: the phishing warning if its detail names a site, the
 * general text if it is an address or a network.
 */
import { expect, test } from 'vitest';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { SolanaDappRefusal } from '../../../solana/solana_dapp_refusal';
import { SolanaRefusalNotice } from '../../../solana/solana_requests';
import { solanaRefusalText } from './solana_refusal_text';

/**
 * Both names stand in it: whom the message is for, and the host of the page that asked.
 */
const phishing = (site: string) =>
  `This sign-in message is for ${site}, not shop.example. It may be a phishing attempt.`;
const other = 'This sign-in is for another account or network.';

test.each([
  ['bank.example', phishing('bank.example')],
  // A page could write its own name backwards.
  ['\u202eelpmaxe.pohs', phishing('[U+202E]elpmaxe.pohs')],
  [sampleAddresses.solana, other],
  ['solana:devnet', other],
  ['testnet', other],
])('a sign-in for %s', (detail, text) => {
  const requester = { tabId: '', host: 'shop.example', address: '' };
  const notice = new SolanaRefusalNotice(requester, new SolanaDappRefusal('signInMismatch', detail));
  expect(solanaRefusalText(notice)).toBe(text);
});
