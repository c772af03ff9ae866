import { Value } from '#/toolkit/value';

export const remoteObjectKinds = ['generation', 'keyset'] as const;

export type RemoteObjectKind = (typeof remoteObjectKinds)[number];

interface RemoteObjectFields {
  readonly kind: RemoteObjectKind;
  /** The app's own name for the object: the id of its generation or keyset. */
  readonly stableId: string;
  /** 0 when the store doesn't say. */
  readonly sizeBytes: number;
  /** SHA-256 of its bytes in lower-case hex, as it was uploaded. Null: the store doesn't say. */
  readonly digest: string | null;
  readonly serverModifiedAtMs: number | null;
}

/** One object in the user's cloud account. */
export class RemoteObjectRef extends Value<RemoteObjectFields> {
  override toString(): string {
    const digest = this.digest === null ? '' : `, ${this.digest.slice(0, 8)}…`;
    return `RemoteObjectRef(${this.kind} ${this.stableId}, ${this.sizeBytes} B${digest})`;
  }
}
