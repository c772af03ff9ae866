import { FormatException } from '#/toolkit/format_exception';
import { jsonMember } from '../../../utils/json_member';
import { integerOrNull } from './solana_answers';

/** The number of the epoch in a node's answer to "getEpochInfo". */
export function epochIn(answer: unknown): bigint {
  const epoch = integerOrNull(jsonMember(answer, 'epoch'));
  if (epoch === null) {
    throw new FormatException('Solana epoch info without an epoch');
  }
  return epoch;
}
