/** Decides what becomes of an edit in a text field. */
export interface TextInputFormatter {
  formatEditUpdate(oldText: string, newText: string): string;
}

const amountCharacters: TextInputFormatter = {
  formatEditUpdate: (_oldText, newText) => newText.replace(/[^0-9.]/g, ''),
};

export const SingleDecimalPointFormatter: TextInputFormatter = {
  formatEditUpdate: (oldText, newText) => (newText.split('.').length > 2 ? oldText : newText),
};

/** For free-text amount fields; each takes what the one before it gives. */
export const kAmountInputFormatters: readonly TextInputFormatter[] = [
  amountCharacters,
  SingleDecimalPointFormatter,
];
