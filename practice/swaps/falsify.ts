import { isJsonObject } from '#/core/utils/json_object';
import type { SwapLie } from './swap_faults';

const oddNumbers = ['-1', '0.0000000000000000000000001', '1e30', 'NaN', '99999999999999999999999999'];
const longText = ' and so on'.repeat(10_000);

/**
 * The same answer with other values in it. `change` gets each with its place, such as "quotes.0.amountTo": so a test can go
 * through all of them, and falsify one at a time.
 */
export function changeFields(
  answer: unknown,
  change: (value: unknown, place: string) => unknown,
  place = '',
): unknown {
  const inner = (name: string | number) => (place === '' ? `${name}` : `${place}.${name}`);
  if (Array.isArray(answer)) {
    return answer.map((value, index) => changeFields(value, change, inner(index)));
  }
  return isJsonObject(answer)
    ? Object.fromEntries(
        Object.entries(answer).map(([name, value]) => [name, changeFields(value, change, inner(name))]),
      )
    : change(answer, place);
}

/** The same answer with odd numbers or endless texts in it. */
export function falsify(answer: unknown, lie: SwapLie | null): unknown {
  let numbers = 0;
  switch (lie) {
    case 'texts':
      return changeFields(answer, (value) => (typeof value === 'string' ? value + longText : value));
    case 'numbers':
      return changeFields(answer, (value) => {
        numbers += 1;
        return /^\d+(\.\d+)?$/.test(`${value}`) ? oddNumbers[numbers % oddNumbers.length] : value;
      });
    default:
      return answer;
  }
}
