import type { JsonObject } from '../../../utils/json_object';
import { JsonRecord } from '../../../utils/json_record';

/** How far the network was with an epoch, at the end of which stakes start and stop. */
export interface SolanaEpochRead {
  readonly epoch: number;
  /** Of the slots in it. */
  readonly slot: number;
  readonly slots: number;
  /** When the node was asked, in milliseconds since the epoch. */
  readonly at: number;
  /** Seconds for each slot. */
  readonly pace: number | null;
}

export function solanaEpochReadToJson({ at, epoch, pace, slot, slots }: SolanaEpochRead): JsonObject {
  return { epoch, slot, slots, at, ...(pace !== null && { pace }) };
}

export function solanaEpochReadFromJson(json: unknown): SolanaEpochRead {
  const record = new JsonRecord(json);
  return {
    epoch: record.integer('epoch'),
    slot: record.integer('slot'),
    slots: record.integer('slots'),
    at: record.integer('at'),
    pace: record.numberOrNull('pace'),
  };
}
