/*
 * Turns a notice from the ramp's state into the text shown for it, and leaves failures to
 * rampFailureMessage, which needs the coin as well.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { KitMessages } from '#/l10n/kit_messages';
import { RampMessages } from '#/l10n/ramp_messages';
import type { RampNotice } from '../state/ramp_fields';
import { rampFailureMessage } from './ramp_failure_message';

export function rampNoticeText({ kind, failure, value }: RampNotice, coin: CoinType): string {
  switch (kind) {
    case 'buyPlaced':
      return RampMessages.xRampBuyPlaced(value ?? '');
    case 'depositSent':
      return RampMessages.depositSent;
    case 'depositUncertain':
      return RampMessages.depositUncertain;
    case 'failure':
      // A notice of this kind may lack its failure; people then get the general error text.
      return failure ? rampFailureMessage(failure, coin) : KitMessages.unexpectedError;
  }
}
