/** A text or record that is not of the form it should have. */
export class FormatException extends Error {
  override readonly name = 'FormatException';
}
