type NoFields = Record<never, never>;

interface ValueMembers<Fields> {
  /** The same value with some fields replaced. A field left out (or undefined) stays, null is a new value. */
  copyWith(changes: Partial<Fields>): this;
}

interface ValueClass {
  new <Fields extends object = NoFields>(
    ...fields: NoFields extends Fields ? [fields?: Fields] : [fields: Fields]
  ): Readonly<Fields> & ValueMembers<Fields>;
  /** Fields that take no part in `equals`. */
  readonly secretFields: readonly string[];
}

class ValueBase {
  static readonly secretFields: readonly string[] = [];

  constructor(fields?: object) {
    Object.assign(this, fields);
  }

  copyWith(changes: object): this {
    const given = Object.entries(changes).filter(([, value]) => value !== undefined);
    return Object.assign(Object.create(Object.getPrototypeOf(this)), this, Object.fromEntries(given));
  }
}

/**
 * Base of immutable records: states, events, parameters, entities. Two of them are equal when their class and
 * all their fields are (see `equals`); any other object is equal to itself only.
 *
 *     class UnlockState extends Value<{ status: UnlockStatus; errorMessage: string | null }> {
 *       static readonly initial = new UnlockState({ status: 'prompt', errorMessage: null });
 *
 *       get isBusy(): boolean {
 *         return this.status === 'unlocking';
 *       }
 *     }
 *     state.copyWith({ status: 'prompt', errorMessage: failure.message });
 *
 *     class UnlockOptionsRequested extends Value {}
 *
 *     class UnlockWithPinRequested extends Value<{ pin: string }> {
 *       static override readonly secretFields = ['pin'];
 *     }
 *
 * A copy is made without running the constructor and takes over fields only, so keep `#private` members out.
 */
export const Value = ValueBase as ValueClass;
