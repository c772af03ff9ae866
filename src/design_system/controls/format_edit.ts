import type { TextInputFormatter } from '#/core/money/amount_input_formatters';

/**
 * What the formatters make of an edit, in the order in which they stand. The caret stays where the person types, also
 * when some of it was not taken:
 *
 *     onChange={({ target }) => setAmount(formatEdit(target, amount, kAmountInputFormatters))}
 */
export function formatEdit(
  field: HTMLInputElement | HTMLTextAreaElement,
  oldText: string,
  formatters: readonly TextInputFormatter[],
): string {
  const { value, selectionEnd } = field;
  const text = formatters.reduce((text, formatter) => formatter.formatEditUpdate(oldText, text), value);
  if (text !== value) {
    const behindCaret = value.length - (selectionEnd ?? value.length);
    const caret = Math.max(0, text.length - behindCaret);
    field.value = text;
    field.setSelectionRange(caret, caret);
  }
  return text;
}
