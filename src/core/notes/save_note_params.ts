import { Value } from '#/toolkit/value';

export class SaveNoteParams extends Value<{
  readonly txId: string;
  readonly note: string;
  /**
   * Left out: the open wallet. Whoever has waited for something, such as a payment, gives the id from before: another
   * wallet may be open by now. The profile has to be the same one still.
   */
  readonly walletId?: string;
}> {}
