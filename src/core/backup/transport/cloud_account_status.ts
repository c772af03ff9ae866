import { Value } from '#/toolkit/value';
import { type CloudProvider, cloudProviderNames } from './cloud_provider';

export const cloudAccountAvailabilities = [
  'available',
  'noAccount',
  'restricted',
  /** Of a folder: another one opens what lies there. */
  'wrongPassword',
  'temporarilyUnavailable',
  'couldNotDetermine',
  'unsupported',
] as const;

export type CloudAccountAvailability = (typeof cloudAccountAvailabilities)[number];

interface CloudAccountFields {
  readonly provider: CloudProvider;
  readonly status: CloudAccountAvailability;
  /** Stays the same as long as the user is signed in to the same account. */
  readonly accountId: string | null;
  /** Only for the user to read. */
  readonly accountLabel: string | null;
  /** Of a folder: another device keeps a backup there that this one's password doesn't open. */
  readonly hasOtherPassword: boolean;
}

export class CloudAccountStatus extends Value<CloudAccountFields> {
  constructor(fields: Omit<CloudAccountFields, 'hasOtherPassword'> & Partial<CloudAccountFields>) {
    super({ hasOtherPassword: false, ...fields });
  }

  get isAvailable(): boolean {
    return this.status === 'available' && this.accountId !== null;
  }

  /** For the log: whose account it is stays out of it. */
  override toString(): string {
    const account = this.accountId === null ? 'none' : 'set';
    return `CloudAccountStatus(${cloudProviderNames[this.provider]}, ${this.status}, account: ${account})`;
  }
}
