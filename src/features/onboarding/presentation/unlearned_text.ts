/** For fields that take secrets: no keyboard and no service of the browser shall check, complete or keep the words. */
export const unlearnedText = {
  autoCapitalize: 'none',
  autoComplete: 'off',
  autoCorrect: 'off',
  spellCheck: false,
  writingsuggestions: 'false',
} as const;
