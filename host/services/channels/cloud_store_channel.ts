/*
 * Answers the app's calls to the cloud store by checking their arguments here and passing them to
 * a `CloudFolderChild` with a time limit. On the way they go through `withCloudFaults`, which can
 * disturb them on command. `authorize`, `put` and `delete` first wait for `hold.confirm()`, while
 * the reading calls go straight on. There is one folder child for all pages, and it is closed
 * along with the channel.
 */
import { cloudStoreChannel } from '#/core/backup/transport/cloud_store_channel';
import type { ChannelMethods } from '#/platform/channels/channel_methods';
import { ChannelError } from '#/platform/channels/channels';
import { withCloudFaults } from '../../cloud/cloud_faults';
import { CloudFolderChild } from '../../cloud/cloud_folder_child';
import type { CloudSettings } from '../../cloud/cloud_settings';
import type { HostEnvironment } from '../host_service';
import type { HostChannel } from './host_channel';

/** Somebody looks at the screen and waits for these. */
const shortLimitMs = 15_000;
/** A backup of many megabytes may have to come over a slow network. */
const longLimitMs = 60_000;

/** The user's cloud account: a folder that some program keeps in step with the user's other devices. */
export function createCloudStoreChannel(cloud: CloudSettings, environment: HostEnvironment): HostChannel {
  const { controls, hold } = environment;
  const folder = new CloudFolderChild(cloud, environment);
  // Only `put` and `fetch` carry a backup's bytes, so they get 60 s; a `list` or `delete` is given
  // up after 15 s. The last function makes the folder itself hang, so that such a fault runs into
  // the limit of a real call.
  const call = withCloudFaults(
    controls,
    (method, values) =>
      folder.call(
        method === 'put' || method === 'fetch' ? longLimitMs : shortLimitMs,
        'call',
        method,
        values,
      ),
    (limitMs) => folder.call(limitMs, 'hang'),
  );
  const methods: ChannelMethods = {
    /** Answered at once, whatever the folder does. */
    isThere: () => true,
    accountStatus: () => call('accountStatus', []),
    async authorize() {
      // If the confirmation rejects, the line below is not reached and the folder hears nothing of
      // the call. The same holds for `put` and `delete`.
      await hold.confirm();
      return call('authorize', []);
    },
    list: (value) => call('list', [readKind(value)]),
    fetch: (value) => call('fetch', [readKind(value), readId(value)]),
    // The bytes are checked before the confirmation, kind and id only after it. Properties that
    // are left out become an empty object.
    async put(value) {
      const { bytes, properties } = value as { readonly bytes?: unknown; readonly properties?: unknown };
      if (!(bytes instanceof Uint8Array)) {
        throw badArguments('bytes');
      }
      await hold.confirm();
      return call('put', [readKind(value), readId(value), bytes, properties ?? {}]);
    },
    async delete(value) {
      await hold.confirm();
      return call('delete', [readKind(value), readId(value)]);
    },
  };
  return {
    name: cloudStoreChannel,
    // The methods keep nothing about a page, so all pages can share them.
    connect: () => methods,
    close: () => folder.close(),
  };
}

/**
 * What a page sends has no type that could be relied on, so only the two known kinds are let
 * through to the folder.
 */
function readKind(value: unknown): string {
  const { kind } = value as { readonly kind?: unknown };
  if (kind !== 'generation' && kind !== 'keyset') {
    throw badArguments('kind');
  }
  return kind;
}

/**
 * An empty id is refused just like a missing one, so the folder is not asked for an entry without
 * a name.
 */
function readId(value: unknown): string {
  const { stableId } = value as { readonly stableId?: unknown };
  if (typeof stableId !== 'string' || stableId === '') {
    throw badArguments('stableId');
  }
  return stableId;
}

function badArguments(name: string): ChannelError {
  return new ChannelError('unknown', `a call of the cloud store needs "${name}"`);
}
