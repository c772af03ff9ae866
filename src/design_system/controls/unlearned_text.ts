import { exactText } from './exact_text';

/** For fields that take secrets: no service of the browser shall keep the words either. */
export const unlearnedText = { ...exactText, writingsuggestions: 'false' } as const;
