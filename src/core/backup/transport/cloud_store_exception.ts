import { AppException } from '../../error/exceptions';

const wireCodes = {
  offline: 'offline',
  throttled: 'throttled',
  quota: 'quota',
  authRevoked: 'auth_revoked',
  accountChanged: 'account_changed',
  noAccount: 'no_account',
  restricted: 'restricted',
  wrongPassword: 'wrong_password',
  notFound: 'not_found',
  conflict: 'conflict',
  corrupt: 'corrupt',
  incompleteListing: 'incomplete_listing',
  remoteDeleted: 'remote_deleted',
  cancelled: 'cancelled',
  unsupported: 'unsupported',
  notConfigured: 'not_configured',
  unknown: 'unknown',
} as const;

export type CloudStoreErrorKind = keyof typeof wireCodes;

const cloudStoreErrorKinds = Object.keys(wireCodes) as readonly CloudStoreErrorKind[];

/** The kind that the device means by the code of its error. */
export function cloudStoreErrorKind(wireCode: string): CloudStoreErrorKind {
  return cloudStoreErrorKinds.find((kind) => wireCodes[kind] === wireCode) ?? 'unknown';
}

/** The user's cloud did not do what was asked of it. */
export class CloudStoreException extends AppException {
  constructor(
    readonly kind: CloudStoreErrorKind,
    message: string,
    /** Milliseconds after which the cloud wants to be asked again, if it says so. */
    readonly retryAfter: number | null = null,
  ) {
    super(message);
  }

  override toString(): string {
    return `CloudStoreException(${this.kind}): ${this.message}`;
  }
}
