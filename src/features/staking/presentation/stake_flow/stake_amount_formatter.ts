import type { TextInputFormatter } from '#/core/money/amount_input_formatters';
import { sessionStakingAsset } from '../../domain/session_staking_asset';

/** Some phones have no point on the keyboard of an amount. What isn't an amount as a whole empties the field. */
export const stakeAmountFormatter: TextInputFormatter = {
  formatEditUpdate(oldText, newText) {
    const text = newText.replaceAll(',', '.');
    const [, decimals = ''] = text.split('.');
    if (decimals.length > sessionStakingAsset().decimals) {
      return oldText;
    }
    return /^\d*\.?\d*$/.test(text) ? text : '';
  },
};
