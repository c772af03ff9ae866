type NoFields = Record<never, never>;

interface ValueMembers<Fields> {
  /**
   * The same value with some fields replaced. A field left out (or undefined) stays, or falls back when it says
   * something only once (`oneShotFields`); null is a new value.
   */
  copyWith(changes: Partial<Fields>): this;
}

interface ValueClass {
  new <Fields extends object = NoFields>(
    ...fields: NoFields extends Fields ? [fields?: Fields] : [fields: Fields]
  ): Readonly<Fields> & ValueMembers<Fields>;
  /** Fields that take no part in `equals`. */
  readonly secretFields: readonly string[];
  /**
   * What is said only once, such as an error or where to go, with the values that mean silence: each copy has these
   * unless it is given others.
   */
  readonly oneShotFields: object;
}

class ValueBase {
  static readonly secretFields: readonly string[] = [];
  static readonly oneShotFields: object = {};

  constructor(fields?: object) {
    Object.assign(this, fields);
  }

  copyWith(changes: object): this {
    const given = Object.entries(changes).filter(([, value]) => value !== undefined);
    const { oneShotFields } = this.constructor as typeof ValueBase;
    const copy = Object.create(Object.getPrototypeOf(this));
    return Object.assign(copy, this, oneShotFields, Object.fromEntries(given));
  }
}

/**
 * Base of immutable records: states, events, parameters, entities. Two of them are equal when their class and
 * all their fields are (see `equals`); any other object is equal to itself only.
 *
 *     class UnlockState extends Value<{ status: UnlockStatus; errorMessage: string | null }> {
 *       static override readonly oneShotFields = { errorMessage: null };
 *       static readonly initial = new UnlockState({ status: 'prompt', errorMessage: null });
 *
 *       get isBusy(): boolean {
 *         return this.status === 'unlocking';
 *       }
 *     }
 *     state.copyWith({ status: 'prompt', errorMessage: failure.words });
 *     state.copyWith({ status: 'unlocking' }); // without the message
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
