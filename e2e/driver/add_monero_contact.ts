/*
 * Adds a contact through the form, with one fixed Monero address, so that callers choose only the
 * name. Saving waits for the tick, which shows that the address was accepted.
 */
import { expect } from 'vitest';
import type { App } from './app';

const monero =
  '44AFFq5kSiGBoZ4NMDwYtN18obc8AemS33DsVyhBWjNjwJAKnh3fZ1bg4Et8CDJzHtW8pJ5jXW9zVpFKYZ3bBRw9NHrvcw2';

/** From the page of contacts, and back there. */
export async function addMoneroContact(app: App, name: string): Promise<void> {
  await app.key('contacts_add').tap();
  await app.key('contact_chain_chip_monero').tap();
  await app.key('contact_name_field').fill(name);
  await app.key('contact_address_field').fill(monero);
  await app.text('✓ 44AFFq…Hrvcw2').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('contact_save').tap();
}
