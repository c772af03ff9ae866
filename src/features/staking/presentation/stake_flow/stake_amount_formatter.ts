import type { TextInputFormatter } from '#/core/money/amount_input_formatters';

/** Some phones have no point on the keyboard of an amount. What isn't an amount as a whole empties the field. */
export const stakeAmountFormatter: TextInputFormatter = {
  formatEditUpdate(_oldText, newText) {
    const text = newText.replaceAll(',', '.');
    return /^\d*\.?\d*$/.test(text) ? text : '';
  },
};
