import type { TextInputFormatter } from '../money/amount_input_formatters';
import { clampZcashMemo } from './zip321_memo';

/** Takes no more than a transaction can carry: of what is typed or pasted, as much stays as there is room for. */
export const zcashMemoFormatter: TextInputFormatter = {
  formatEditUpdate(oldText, newText) {
    if (clampZcashMemo(newText) === newText) {
      return newText;
    }
    const [before, after] = [[...oldText], [...newText]];
    const start = commonLength(before, after);
    const end = commonLength(before.slice(start).reverse(), after.slice(start).reverse());
    const head = after.slice(0, start).join('');
    const inserted = after.slice(start, after.length - end).join('');
    const tail = after.slice(after.length - end).join('');
    return head + clampZcashMemo(inserted, new TextEncoder().encode(head + tail).length) + tail;
  },
};

function commonLength(a: readonly string[], b: readonly string[]): number {
  const difference = a.findIndex((character, index) => character !== b[index]);
  return difference === -1 ? a.length : difference;
}
