import { Value } from '#/toolkit/value';
import type { SeedRecord } from '../format/seeds/seed_record';

export class SeedCaptured extends Value<{
  readonly record: SeedRecord;
  /** Its address was derived from the phrase and is the wallet's own. */
  readonly verified: boolean;
}> {}

export type SeedSkipReason =
  | 'watchOnly'
  | 'noSeed'
  /** Phrases stay where they are while a decoy profile is loaded. */
  | 'decoy';

export class SeedSkipped extends Value<{ readonly reason: SeedSkipReason }> {}

export class SeedCaptureFailed extends Value<{
  /** It is logged and stored in the clear: never the text of an error, which may quote the phrase. */
  readonly message: string;
  /** It may go well later. */
  readonly transient: boolean;
}> {}

export type SeedCaptureResult = SeedCaptured | SeedSkipped | SeedCaptureFailed;

export const noCredentials = new SeedCaptureFailed({
  message: 'No saved unlock credentials',
  transient: false,
});
