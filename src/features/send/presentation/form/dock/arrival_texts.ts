import { CoinType } from '#/core/coins/coin_type';
import { settlementOf } from '#/core/sync/settlement_of';
import { SendMessages } from '#/l10n/send_messages';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { FeeSpeed } from '../../send_fields';

/** For how many blocks a Bitcoin transfer waits that pays this much; elsewhere the next one takes it. */
const bitcoinBlocks: Record<FeeSpeed, number> = { fast: 2, normal: 6, slow: 24 };

interface ArrivalTexts {
  readonly short: string;
  /** For those who hear it. */
  readonly spoken: string;
}

/** When a transfer gets there: "~1 hr". */
export function arrivalTexts(coin: CoinType, speed: FeeSpeed): ArrivalTexts {
  const blocks = coin === CoinType.bitcoin ? bitcoinBlocks[speed] : 1;
  const seconds = blocks * settlementOf(coin).secondsPerBlock;
  if (seconds < 60) {
    return { short: SendMessages.arrivalUnderMinute, spoken: SendMessages.arrivesUnderMinute };
  }
  const minutes = Math.ceil(seconds / 60);
  if (minutes < 60) {
    return {
      short: SwapFormMessages.xSwapSummaryArrivalValue(minutes),
      spoken: SendMessages.sendArrivesMinutes(minutes),
    };
  }
  const hours = Math.round(minutes / 60);
  return { short: SendMessages.sendArrivalHours(hours), spoken: SendMessages.sendArrivesHours(hours) };
}
