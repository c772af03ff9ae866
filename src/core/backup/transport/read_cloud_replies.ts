import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { CloudAccountStatus, cloudAccountAvailabilities } from './cloud_account_status';
import { type CloudProvider, cloudProviderNames } from './cloud_provider';
import { CloudStoreException } from './cloud_store_exception';
import { RemoteObjectRef, remoteObjectKinds } from './remote_object_ref';

export function readReplyMap(reply: unknown, method: string): JsonObject {
  if (!isJsonObject(reply) || reply instanceof Uint8Array) {
    throw new CloudStoreException('unknown', `native ${method} reply was ${typeName(reply)}`);
  }
  return reply;
}

export function readReplyList(reply: unknown): readonly unknown[] {
  if (!Array.isArray(reply)) {
    throw new CloudStoreException('incompleteListing', `native list reply was ${typeName(reply)}`);
  }
  return reply;
}

export function readAccountStatus(reply: JsonObject, expected: CloudProvider): CloudAccountStatus {
  const { provider } = reply;
  if (!Object.values(cloudProviderNames).some((known) => known === provider)) {
    throw new CloudStoreException('unknown', 'account status without a provider');
  }
  if (provider !== cloudProviderNames[expected]) {
    throw new CloudStoreException(
      'unknown',
      `native reported ${provider}, expected ${cloudProviderNames[expected]}`,
    );
  }
  return new CloudAccountStatus({
    provider: expected,
    status: cloudAccountAvailabilities.find((name) => name === reply.status) ?? 'couldNotDetermine',
    accountId: optional(reply, 'accountId', isText),
    accountLabel: optional(reply, 'accountLabel', isText),
    hasOtherPassword: reply.hasOtherPassword === true,
  });
}

/** A field of a wrong type is a `TypeError`. */
export function readObjectRef(reply: JsonObject): RemoteObjectRef {
  const { stableId, properties } = reply;
  if (typeof stableId !== 'string' || stableId === '') {
    throw new CloudStoreException('unknown', 'listed object without a stable id');
  }
  const kind = remoteObjectKinds.find((known) => known === reply.kind);
  if (!kind) {
    throw new CloudStoreException('unknown', `unknown remote object kind "${reply.kind}"`);
  }
  if (properties !== undefined && properties !== null && !isJsonObject(properties)) {
    throw wrongType('properties');
  }
  optional(reply, 'providerId', isText);
  const noted = properties?.twDigest;
  const modifiedAt = optional(reply, 'serverModifiedAtMs', isNumber);
  return new RemoteObjectRef({
    kind,
    stableId,
    sizeBytes: Math.trunc(optional(reply, 'sizeBytes', isNumber) ?? 0),
    digest: optional(reply, 'digest', isText) ?? (isText(noted) ? noted : null),
    serverModifiedAtMs: modifiedAt === null ? null : Math.trunc(modifiedAt),
  });
}

const isText = (value: unknown): value is string => typeof value === 'string';
const isNumber = (value: unknown): value is number => typeof value === 'number';

function optional<T>(reply: JsonObject, name: string, isRight: (value: unknown) => value is T): T | null {
  const value = reply[name] ?? null;
  if (value !== null && !isRight(value)) {
    throw wrongType(name);
  }
  return value;
}

function wrongType(field: string): TypeError {
  return new TypeError(`"${field}" of a stored object has a wrong type`);
}

/** Never the value, which may be somebody's data. */
function typeName(value: unknown): string {
  if (value === null || value === undefined) {
    return 'null';
  }
  return typeof value === 'object' ? (value.constructor?.name ?? 'object') : typeof value;
}
