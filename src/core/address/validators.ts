import { CoinType } from '../coins/coin_type';

const bip39WordCounts = [12, 15, 18, 21, 24];

/** Checks of what the user types. They answer null, or the message that is shown below the input. */
export const Validators = {
  pin(text: string): string | null {
    return /^\d{6}$/.test(text) ? null : 'Enter a 6-digit PIN';
  },

  pinConfirmation(confirmation: string, pin: string): string | null {
    return confirmation === pin ? null : 'PINs do not match';
  },

  seedWords(phrase: string): string[] {
    const words = phrase.split(/\s+/).filter((word) => word !== '');
    // The browser keeps the text of the last match in memory, which must not be a phrase.
    /^/.test('');
    return words;
  },

  /** The number of words only; the coin's own wallet checks the words. */
  seedPhrase(phrase: string, coin: CoinType): string | null {
    const count = Validators.seedWords(phrase).length;
    if (count === 0) {
      return 'Recovery phrase is required';
    }
    if (Validators.usesBip39Phrase(coin)) {
      return bip39WordCounts.includes(count)
        ? null
        : `Recovery phrase must be 12, 15, 18, 21, or 24 words (you entered ${count})`;
    }
    return count >= 24 && count <= 26 ? null : `Recovery phrase must be 24–26 words (you entered ${count})`;
  },

  usesBip39Phrase(coin: CoinType): boolean {
    return coin !== CoinType.zano && coin !== CoinType.monero;
  },
};
