import { Value } from '#/toolkit/value';

/** What is known of the address or alias that stands in the field. */
export class ContactEditState extends Value<{
  /** The trimmed text, or "@" and the alias once that has been looked up. */
  readonly input: string;
  /** The line below the field. */
  readonly status: string;
  readonly resolvedAddress: string | null;
  readonly resolvedAlias: string | null;
  /** For a contact without a name. */
  readonly suggestedName: string | null;
}> {
  static readonly initial = ContactEditState.of({});

  static of(known: Partial<ContactEditState>): ContactEditState {
    return new ContactEditState({
      input: '',
      status: '',
      resolvedAddress: null,
      resolvedAlias: null,
      suggestedName: null,
      ...known,
    });
  }
}
