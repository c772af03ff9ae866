import { Value } from '#/toolkit/value';

/** A page has ten rows. The next one is at `offset + 10`, however many this one gives. */
export class GetTransactionsParams extends Value<{ readonly offset: number }> {}
