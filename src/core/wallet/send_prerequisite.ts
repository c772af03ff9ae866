import { Value } from '#/toolkit/value';

export type SaplingParamsReason = 'spendsSaplingNotes' | 'paysSaplingAddress';

/** Zcash: the files by which the older shielded pool is proven have to be downloaded. */
export class SaplingParamsPrerequisite extends Value<{ readonly reason: SaplingParamsReason }> {
  readonly downloadBytes = 51_551_256;

  /** For payments that can't get the files by themselves. */
  static readonly refusal =
    'This send needs the Sapling parameters. Download them from a regular Send first, then try again.';
}

/** What a device lacks for sending a transfer. */
export type SendPrerequisite = SaplingParamsPrerequisite;
