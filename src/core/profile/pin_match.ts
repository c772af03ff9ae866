import { Value } from '#/toolkit/value';
import type { ProfileId } from './profile_id';

/** Which profile a PIN opens. */
export class PinMatch extends Value<{ readonly slot: number; readonly profileId: ProfileId }> {
  /** Without the profile, which would tell a decoy from the real one. */
  override toString(): string {
    return `PinMatch(slot ${this.slot})`;
  }
}
