import { fixedText } from '../../../domain/bridge/fixed_text';

interface ExactSearch {
  /** What may be paid, and the places of what is paid and what arrives. */
  readonly budget: bigint;
  readonly inDecimals: number;
  readonly outPlaces: number;
  /** In whole units: what a floating rate would bring. */
  readonly start: number;
  /** What the bridge needs for exactly this output. */
  readonly ask: (output: string) => Promise<bigint>;
}

const mostQuestions = 4;

/**
 * The largest output that the budget pays for, as far as a few questions find it: the bridge only tells the price of an
 * output. Null: it needs more for each that was asked.
 */
export async function fitExactOutput(search: ExactSearch): Promise<string | null> {
  const { ask, budget, inDecimals, outPlaces, start } = search;
  const whole = (amount: bigint) => Number(amount) / 10 ** inDecimals;
  const step = 1 / 10 ** outPlaces;
  let fit: { readonly text: string; readonly value: number } | null = null;
  let previous: { readonly output: number; readonly need: number } | null = null;
  let output = floorTo(start, outPlaces);
  for (let question = 0; question < mostQuestions && output > 0; question += 1) {
    const text = fixedText(output, outPlaces);
    const needed = await ask(text);
    const isWithin = needed <= budget;
    if (isWithin && (!fit || output > fit.value)) {
      fit = { text, value: output };
    }
    if (isWithin && (budget - needed) * 10_000n <= budget) {
      break;
    }
    const need = whole(needed);
    const slope: number =
      previous && previous.output !== output ? (need - previous.need) / (output - previous.output) : 0;
    const guess = slope > 0 ? output + (whole(budget) - need) / slope : (output * whole(budget)) / need;
    let next = floorTo(guess, outPlaces);
    if (!isWithin && next >= output) {
      next = floorTo(output - step, outPlaces);
    }
    if (next === output || (fit && next <= fit.value)) {
      break;
    }
    previous = { output, need };
    output = next;
  }
  return fit?.text ?? null;
}

/** Cut to so many places. 0 for what is no amount. */
function floorTo(value: number, places: number): number {
  return value > 0 && value < 1e21 ? Number(value.toFixed(places + 3).slice(0, -3)) : 0;
}
