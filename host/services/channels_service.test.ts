/*
 * Runs the channels service in a local host and calls it as a page would, through `HostChannels`.
 * The first test brings its own channel to see how values, errors and missing handlers cross over;
 * the second uses the standard table and follows events from the host to the page. Each test
 * starts its own host through `connect`, and `afterEach` stops it.
 */
import { afterEach, expect, test } from 'vitest';
import { ChannelError, MissingChannelError } from '#/platform/channels/channels';
import { HostChannels } from '#/platform/channels/host_channels';
import { type LocalHost, startLocalHost } from '../testing/local_host';
import type { HostChannel } from './channels/host_channel';
import { createChannelsService } from './channels_service';
import { createServiceTable } from './service_table';

let host: LocalHost;

afterEach(() => host.stop());

/**
 * Replaces only the channels service in the usual table. Without an argument `channels` is
 * undefined, so the service falls back to its own default channels.
 */
async function connect(channels?: HostChannel[]): Promise<HostChannels> {
  host = await startLocalHost((environment) => ({
    ...createServiceTable(environment),
    channels: createChannelsService(environment, channels),
  }));
  return new HostChannels(await host.connect());
}

test('a call brings its reply, its error, or the news that nobody answers', async () => {
  const channels = await connect([
    {
      name: 'store',
      connect: () => ({
        echo: (value) => value,
        refuse() {
          throw new ChannelError('quota', 'full', { free: 0 });
        },
        // An error that is not a `ChannelError` has to arrive with the general code `error` and
        // its message.
        break() {
          throw new TypeError('no such drive');
        },
      }),
    },
  ]);
  const store = channels.channel('store');
  // Neither a number of this size nor a `bigint` at all would survive JSON, so this shows that
  // values cross over in a richer form.
  const value = { amount: 2n ** 70n, none: null };
  expect(await store.invoke('echo', value)).toEqual(value);
  // 32 MiB in a single call, since a backup can be large.
  const bytes = Buffer.alloc(32 * 1024 * 1024, 'backup ');
  expect(bytes.equals((await store.invoke('echo', bytes)) as Uint8Array)).toBe(true);
  await expect(store.invoke('refuse')).rejects.toMatchObject({
    name: 'ChannelError',
    code: 'quota',
    message: 'full',
    details: { free: 0 },
  });
  await expect(store.invoke('break')).rejects.toMatchObject({ code: 'error', message: 'no such drive' });
  // Every plain object inherits `toString`, so a bare lookup by name would find a function there.
  // Only methods that the channel itself defines may answer, and an unknown channel fails in the
  // same way.
  for (const [name, method] of [
    ['store', 'toString'],
    ['nowhere', 'echo'],
  ] as const) {
    await expect(channels.channel(name).invoke(method)).rejects.toBeInstanceOf(MissingChannelError);
  }
});

test('a sensitive screen may be shown, and hears when a recording begins', async () => {
  const capture = (await connect()).channel('doz.iredarezavovi.ziv/sensitive_capture');
  const heard: unknown[] = [];
  capture.setHandler((method, value) => heard.push([method, value]));
  expect(await capture.invoke('acquire', { owner: 1 })).toEqual({
    protected: true,
    captured: false,
    revision: 0,
  });
  // Only `captured` is sent; `protected` keeps its value and the revision goes from 0 to 1.
  await host.control('sensitive_capture.change', { captured: true });
  // The event travels apart from the command's reply and may arrive later, hence the polling.
  await expect
    .poll(() => heard)
    .toEqual([['captureChanged', { protected: true, captured: true, revision: 1 }]]);
  // A later `acquire` starts from the present state, so a page that missed the event still learns
  // of the recording.
  expect(await capture.invoke('acquire', { owner: 2 })).toMatchObject({ captured: true, revision: 1 });
  await capture.invoke('release', { owner: 2 });
  capture.setHandler(null);
  await host.control('sensitive_capture.change', { captured: false });
  // This round trip gives a stray event time to arrive before the count is checked. With the
  // handler gone, the second change must not be heard.
  await capture.invoke('acquire', { owner: 1 });
  expect(heard).toHaveLength(1);
});
