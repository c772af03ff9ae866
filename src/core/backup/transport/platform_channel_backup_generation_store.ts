import {
  ChannelError,
  type Channels,
  type MethodChannel,
  MissingChannelError,
} from '#/platform/channels/channels';
import { constantTimeEquals } from '../../crypto/constant_time_equals';
import { isJsonObject } from '../../utils/json_object';
import { BackupCrypto } from '../format/backup_crypto';
import { utf8Bytes } from '../format/utf8_bytes';
import type { BackupGenerationStore, FetchedObject, HeadHint } from './backup_generation_store';
import type { CloudAccountStatus } from './cloud_account_status';
import { type CloudProvider, cloudProviderNames } from './cloud_provider';
import { cloudStoreChannel } from './cloud_store_channel';
import { CloudStoreException, cloudStoreErrorKind } from './cloud_store_exception';
import { readAccountStatus, readObjectRef, readReplyList, readReplyMap } from './read_cloud_replies';
import type { RemoteObjectKind, RemoteObjectRef } from './remote_object_ref';

/** The user's account as the device reaches it. What is sent and what comes back is checked by its digest. */
export class PlatformChannelBackupGenerationStore implements BackupGenerationStore {
  readonly #channel: MethodChannel;
  readonly #serverClientId: string;

  /** `serverClientId` names the app to whoever signs the user in. */
  constructor(
    readonly provider: CloudProvider,
    channels: Channels,
    serverClientId = '',
  ) {
    this.#channel = channels.channel(cloudStoreChannel);
    this.#serverClientId = serverClientId;
  }

  get supportsHeadHint(): boolean {
    return this.provider === 'icloud';
  }

  async authorize(): Promise<CloudAccountStatus> {
    const serverClientId = this.#serverClientId;
    if (this.provider === 'googleDrive' && serverClientId === '') {
      throw new CloudStoreException(
        'notConfigured',
        'this build has no client id for Sign in with Google: ' +
          'set GOOGLE_SERVER_CLIENT_ID in the ".env" file or as a build-time definition',
      );
    }
    const reply = await this.#invoke('authorize', serverClientId === '' ? {} : { serverClientId });
    return readAccountStatus(readReplyMap(reply, 'authorize'), this.provider);
  }

  async accountStatus(): Promise<CloudAccountStatus> {
    const reply = await this.#invoke('accountStatus');
    return readAccountStatus(readReplyMap(reply, 'accountStatus'), this.provider);
  }

  async putImmutable(
    kind: RemoteObjectKind,
    stableId: string,
    bytes: Uint8Array,
    properties: Readonly<Record<string, string>> = {},
  ): Promise<RemoteObjectRef> {
    if (stableId === '') {
      throw new CloudStoreException('unknown', 'empty stable id');
    }
    const digest = await BackupCrypto.largeSha256Hex(bytes);
    const reply = await this.#invoke('put', {
      kind,
      stableId,
      bytes,
      properties: { ...properties, twDigest: digest },
    });
    const stored = readObjectRef(readReplyMap(reply, 'put'));
    if (stored.kind !== kind || stored.stableId !== stableId) {
      throw new CloudStoreException(
        'unknown',
        `put returned ${stored.kind} ${stored.stableId}, expected ${kind} ${stableId}`,
      );
    }
    if (stored.digest !== null && stored.digest !== digest) {
      throw new CloudStoreException(
        'conflict',
        `immutable object ${stableId} already exists with different bytes`,
      );
    }
    return stored;
  }

  async listAll(kind: RemoteObjectKind): Promise<readonly RemoteObjectRef[]> {
    const reply = readReplyList(await this.#invoke('list', { kind }));
    return reply.map((item) => {
      const listed = readObjectRef(readReplyMap(item, 'list item'));
      if (listed.kind !== kind) {
        throw new CloudStoreException('unknown', `listing of ${kind} returned a ${listed.kind}`);
      }
      return listed;
    });
  }

  async fetchByStableId(kind: RemoteObjectKind, stableId: string): Promise<FetchedObject> {
    const reply = readReplyMap(await this.#invoke('fetch', { kind, stableId }), 'fetch');
    const { bytes } = reply;
    if (!(bytes instanceof Uint8Array)) {
      throw new CloudStoreException('corrupt', `fetch of ${stableId} returned no bytes`);
    }
    const { digest } = readObjectRef(reply);
    if (digest !== null) {
      const found = await BackupCrypto.largeSha256Hex(bytes);
      if (!constantTimeEquals(utf8Bytes(found), utf8Bytes(digest))) {
        throw new CloudStoreException(
          'corrupt',
          `${kind} ${stableId}: ${bytes.length} bytes do not match the digest recorded at upload`,
        );
      }
    }
    return { bytes };
  }

  async deleteByStableId(kind: RemoteObjectKind, stableId: string): Promise<void> {
    await this.#invoke('delete', { kind, stableId });
  }

  async readHeadHint(): Promise<HeadHint | null> {
    if (!this.supportsHeadHint) {
      return null;
    }
    const reply = await this.#invoke('readHead');
    if (reply === null || reply === undefined) {
      return null;
    }
    if (!isJsonObject(reply) || typeof reply.tag !== 'string' || !(reply.value instanceof Uint8Array)) {
      throw new CloudStoreException('unknown', 'readHead reply missing tag or value');
    }
    return { tag: reply.tag };
  }

  async writeHeadHint(value: Uint8Array, expectedTag: string | null): Promise<HeadHint> {
    if (!this.supportsHeadHint) {
      const provider = cloudProviderNames[this.provider];
      throw new CloudStoreException('unsupported', `${provider} has no compare-and-swap head`);
    }
    const reply = await this.#invoke('writeHead', { value, expectedTag });
    if (!isJsonObject(reply) || typeof reply.tag !== 'string' || reply.tag === '') {
      throw new CloudStoreException('unknown', 'writeHead reply missing tag');
    }
    return { tag: reply.tag };
  }

  async #invoke(method: string, value?: unknown): Promise<unknown> {
    try {
      return await this.#channel.invoke(method, value);
    } catch (error) {
      if (error instanceof MissingChannelError) {
        throw new CloudStoreException('unsupported', 'cloud store channel not available on this platform');
      }
      throw error instanceof ChannelError ? fromChannelError(error) : error;
    }
  }
}

function fromChannelError({ code, message, details }: ChannelError): CloudStoreException {
  const text = message.trim();
  const wait = isJsonObject(details) ? details.retryAfterMs : null;
  return new CloudStoreException(
    cloudStoreErrorKind(code),
    text === '' ? `provider error ${code}` : `${text} (${code})`,
    typeof wait === 'number' && wait > 0 ? Math.trunc(wait) : null,
  );
}
