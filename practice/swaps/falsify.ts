/*
 * Builds a spoiled copy of an answer and leaves the original as it was. Other lies, and none at
 * all, pass the answer through.
 */
import { isJsonObject } from '#/core/utils/json_object';
import type { SwapLie } from './swap_faults';

const oddNumbers = ['-1', '0.0000000000000000000000001', '1e30', 'NaN', '99999999999999999999999999'];
/**
 * Ten characters, ten thousand times: 100000 more for each text.
 */
const longText = ' and so on'.repeat(10_000);

/** The same answer with odd numbers or endless texts in it. */
export function falsify(answer: unknown, lie: SwapLie | null): unknown {
  let numbers = 0;
  switch (lie) {
    case 'texts':
      return changeFields(answer, (value) => (typeof value === 'string' ? value + longText : value));
    case 'numbers':
      return changeFields(answer, (value) => {
        // Counts every value, changed or not, so the place in the answer decides which odd number
        // it gets. The first value takes the second entry.
        numbers += 1;
        // Digits in a text count as well, and the replacement is a text even where a number stood.
        return /^\d+(\.\d+)?$/.test(`${value}`) ? oddNumbers[numbers % oddNumbers.length] : value;
      });
    default:
      return answer;
  }
}

/** Each text and number, wherever it lies. */
function changeFields(answer: unknown, change: (value: unknown) => unknown): unknown {
  if (Array.isArray(answer)) {
    return answer.map((value) => changeFields(value, change));
  }
  return isJsonObject(answer)
    ? Object.fromEntries(Object.entries(answer).map(([name, value]) => [name, changeFields(value, change)]))
    : change(answer);
}
