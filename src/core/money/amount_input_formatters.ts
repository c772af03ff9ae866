/** Decides what becomes of an edit in a text field. */
export interface TextInputFormatter {
  formatEditUpdate(oldText: string, newText: string): string;
}

/** "1,234.5", but not "0,123" */
const hasThousands = /^[1-9]\d{0,2}(,\d{3})+(\.\d*)?$/;

/** A comma that isn't between thousands is the decimal one: some phones have no point on the keyboard of an amount. */
const amountCharacters: TextInputFormatter = {
  formatEditUpdate(_oldText, newText) {
    const text = newText.replace(/[^0-9.,]/g, '');
    return text.replaceAll(',', hasThousands.test(text) ? '' : '.');
  },
};

export const SingleDecimalPointFormatter: TextInputFormatter = {
  formatEditUpdate: (oldText, newText) => (newText.split('.').length > 2 ? oldText : newText),
};

/** For free-text amount fields; each takes what the one before it gives. */
export const kAmountInputFormatters: readonly TextInputFormatter[] = [
  amountCharacters,
  SingleDecimalPointFormatter,
];
