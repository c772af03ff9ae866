/*
 * Drives a page connection through a fake port whose listener the test keeps, so that encoded
 * calls can be handed in before and after `end`.
 */
import { expect, it } from 'vitest';
import { WireCodec } from '#/platform/wire/wire_codec';
import type { HostServiceTable } from '../services/host_service';
import { connectPage } from './page_connection';

it('does nothing more for a page that has ended', async () => {
  const written: unknown[] = [];
  const preferences = { connect: () => ({ write: (key: string) => written.push(key) }) };
  let receive: (bytes: Uint8Array) => void = () => {};
  const port = {
    send: () => {},
    onMessage: (listener: typeof receive) => {
      receive = listener;
    },
  };
  const log = { info: () => {}, warn: () => {} };
  const page = connectPage({ preferences } as unknown as HostServiceTable, port, log);

  const codec = new WireCodec();
  // The service is called before `receive` returns, because nothing is awaited between decoding
  // and the call.
  receive(codec.encode([1, 'preferences.write', ['in time']]));
  await page.end();
  receive(codec.encode([2, 'preferences.write', ['late']]));
  expect(written).toEqual(['in time']);
});
