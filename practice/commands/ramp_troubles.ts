/*
 * Builds the trouble words for buying and selling that serveSwaps adds to its own. Each entry
 * pairs words for the person with fields that servePracticeNode assigns to the swap server: a
 * fault for one request, a change from rampChanges, or a fate. Whole fields are assigned, so of
 * two words that both set faults, the last one typed counts.
 */
import { rampChanges } from '../ramp/ramp_changes';
import type { HttpFault } from '../servers/http_server';

const refusing = (code: string, means: string) => ({
  means: `refuses to open MoonPay's page: ${means}`,
  changes: failing('ramp/url', { status: 400, body: JSON.stringify({ error: means, code }) }),
});
const lying = (field: 'address' | 'tag' | 'currency' | 'amount', means: string) => ({
  means: `says of an order at MoonPay ${means}`,
  changes: { changes: rampChanges[field] },
});
/**
 * The key is the name of the request that fails: 'ramp/url' opens the page, 'ramp/order' asks
 * about an order. It has to be defined before rampTroubles, which calls it while it is built.
 */
const failing = (name: string, fault: HttpFault) => ({ faults: { [name]: fault } });

/** By the word that a person types: how buying and selling for money goes wrong. */
export const rampTroubles = {
  unheard: { means: 'knows no order at MoonPay yet', changes: failing('ramp/order', { status: 404 }) },
  abroad: { means: 'trades for no money where you are', changes: { changes: rampChanges.abroad } },
  reprice: {
    means: 'has a new price for a sale',
    changes: { fate: 'sticks' as const, changes: rampChanges.newPrice },
  },
  thief: { means: "has a hostile page in MoonPay's place", changes: { changes: rampChanges.thief } },
  noasset: refusing('unsupported_asset', 'not this asset'),
  noaddress: refusing('invalid_address', 'not to this address'),
  noamount: refusing('invalid_amount', 'not this amount'),
  norequest: refusing('invalid_request', 'not so'),
  crowded: { means: 'opens no page for now', changes: failing('ramp/url', { status: 429 }) },
  address: lying('address', 'that its deposit goes to another address'),
  tag: lying('tag', 'that its deposit needs a tag'),
  currency: lying('currency', 'that it is about another coin'),
  amount: lying('amount', 'that it is twice as large'),
};
