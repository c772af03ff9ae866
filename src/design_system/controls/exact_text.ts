/** For fields that take what is copied or spelt, such as addresses: no keyboard shall correct or complete it. */
export const exactText = {
  autoCapitalize: 'none',
  autoComplete: 'off',
  autoCorrect: 'off',
  spellCheck: false,
} as const;
