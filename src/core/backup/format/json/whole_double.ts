/**
 * A double without a fraction. Backups keep `20.0` and `20` apart, and JavaScript doesn't: as a plain number it would come
 * back as another text, and two phones would publish their own for ever. In all JSON of the backup a plain number
 * without a fraction is an integer.
 */
export class WholeDouble {
  constructor(readonly value: number) {}

  toString(): string {
    const text = Object.is(this.value, -0) ? '-0' : String(this.value);
    return text.includes('e') ? text : `${text}.0`;
  }
}
