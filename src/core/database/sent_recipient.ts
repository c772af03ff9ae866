import { Value } from '#/toolkit/value';

/** To whom a transaction of ours went. */
export class SentRecipient extends Value<{
  readonly address: string;
  /** Empty when the address was given as such. */
  readonly alias: string;
}> {}
