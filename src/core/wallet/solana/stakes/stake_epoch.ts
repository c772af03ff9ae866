import { FormatException } from '#/toolkit/format_exception';
import { jsonMember } from '../../../utils/json_member';
import { integerOrNull } from '../rpc/solana_answers';
import type { SolanaEpochRead } from '../state/solana_epoch_read';

/** For a network that tells no pace. */
const usualPace = 0.4;

/** What an answer to "getEpochInfo" says, asked for at this time. */
export function epochReadIn(answer: unknown, at: number, pace: number | null): SolanaEpochRead {
  const [epoch, slot, slots] = ['epoch', 'slotIndex', 'slotsInEpoch'].map((name) =>
    integerOrNull(jsonMember(answer, name)),
  );
  if (epoch == null || slot == null || slots == null) {
    throw new FormatException('not an epoch info');
  }
  return { epoch: Number(epoch), slot: Number(slot), slots: Number(slots), at, pace };
}

/** In milliseconds since the epoch, as far as that can be foreseen. */
export function epochEndOf({ at, pace, slot, slots }: SolanaEpochRead): number {
  return at + Math.round((slots - slot) * (pace ?? usualPace) * 1_000);
}

/** Seconds for each slot, by an answer to "getRecentPerformanceSamples". Null when it tells of no slot. */
export function slotPaceIn(answer: unknown): number | null {
  let [slots, seconds] = [0, 0];
  for (const sample of Array.isArray(answer) ? answer : []) {
    const count = Number(integerOrNull(jsonMember(sample, 'numSlots')) ?? 0n);
    const period = Number(integerOrNull(jsonMember(sample, 'samplePeriodSecs')) ?? 0n);
    if (count > 0 && period > 0) {
      slots += count;
      seconds += period;
    }
  }
  return slots > 0 ? seconds / slots : null;
}
