/*
 * Builds a table of companion requests, keyed by a readable name for each case, out of a few
 * shared amounts and one payee. Totals are written by hand and have to match their parts:
 * 18446744.073709551615 + 0.000000000001 + 20 gives the 18446764.073709551616 of the transfer to
 * several.
 */
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import type { CompanionAmountLine, CompanionSpending } from '../zano/companion_requests';

/**
 * Also stands inside the sign-in text, so the account named there is the same as the one paid
 * elsewhere.
 */
const payee = sampleAddresses.zano;
const fee: CompanionAmountLine = { amount: '0.01', ticker: 'ZANO', unverifiedId: null };
/**
 * The amount stays text, since a JavaScript number would round 18446744.073709551615.
 */
const zano = (amount: string): CompanionAmountLine => ({ amount, ticker: 'ZANO', unverifiedId: null });
/**
 * Has the ticker of the coin in the swap proposal and differs from it by its `unverifiedId`, which
 * the new asset shares. A screen that shows the ticker alone cannot tell the two apart.
 */
const impostor: CompanionAmountLine = { amount: '1000000', ticker: 'tdUSD', unverifiedId: '8c'.repeat(32) };

/** One of each kind, and the worst that pages send. */
export const sampleSpendings: Readonly<Record<string, CompanionSpending>> = {
  transfer: {
    kind: 'transfer',
    destinations: [{ address: payee, amount: zano('1.5'), isGateway: false }],
    total: null,
    fee,
    comment: null,
  },
  'transfer to several': {
    kind: 'transfer',
    destinations: ['18446744.073709551615', '0.000000000001', '20'].map((amount) => ({
      address: payee,
      amount: zano(amount),
      isGateway: true,
    })),
    total: zano('18446764.073709551616'),
    fee,
    comment: 'Order 1021 \u202enruter on\u202c — thank you!',
  },
  'swap proposal': {
    kind: 'ionicSwap',
    send: zano('25'),
    receive: { amount: '260.5', ticker: 'tdUSD', unverifiedId: null },
    counterparty: payee,
    expires: 0,
    fee,
  },
  'swap for a worthless coin': { kind: 'swapAccept', send: zano('25'), receive: impostor },
  message: { kind: 'messageSign', message: 'b7a11d5e-4ba0-4d1c-9a55-2f0c7e0f8d11', isSignIn: false },
  'sign-in': {
    kind: 'messageSign',
    message: `shop.example wants you to sign in with your Zano account:\n${payee}\n\nWelcome.\n\nURI: https://shop.example\nVersion: 1\nChain ID: zano:mainnet\nNonce: 12345678\nExpiration Time: 2100-01-01T00:00:00Z`,
    isSignIn: true,
  },
  alias: { kind: 'alias', alias: 'the25characterslongalias7', price: zano('1'), fee },
  'new asset': {
    kind: 'whitelistAdd',
    fullName: 'Tindral Dollar',
    ticker: 'tdUSD',
    unverifiedId: '8c'.repeat(32),
  },
  burn: {
    kind: 'burn',
    amount: { amount: '12.5', ticker: 'ETHX', unverifiedId: null },
    payment: { address: payee, amount: zano('0.1'), isGateway: false },
    fee,
    entries: '[{"service_id":"bridge","body":"0x52908400098527886e0f7030069857d2e4169ee7"}]',
  },
};
