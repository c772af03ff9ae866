import { validateMnemonic } from '@scure/bip39';

/** A list is loaded only for a phrase that isn't of those before it. */
const wordLists = [
  () => import('@scure/bip39/wordlists/english.js'),
  () => import('@scure/bip39/wordlists/spanish.js'),
  () => import('@scure/bip39/wordlists/french.js'),
  () => import('@scure/bip39/wordlists/portuguese.js'),
  () => import('@scure/bip39/wordlists/italian.js'),
  () => import('@scure/bip39/wordlists/czech.js'),
  () => import('@scure/bip39/wordlists/japanese.js'),
  () => import('@scure/bip39/wordlists/korean.js'),
  () => import('@scure/bip39/wordlists/simplified-chinese.js'),
  () => import('@scure/bip39/wordlists/traditional-chinese.js'),
];

/** Whether the words, with single spaces between them, are of one of the ten lists and end in their checksum. */
export async function isValidBip39Mnemonic(phrase: string): Promise<boolean> {
  for (const load of wordLists) {
    const { wordlist } = await load();
    if (validateMnemonic(phrase, wordlist)) {
      return true;
    }
  }
  return false;
}
