import { isJsonObject, type JsonObject } from '#/core/utils/json_object';

interface Lie {
  /** "minUsdcOut = 1" */
  readonly what: string;
  readonly answer: unknown;
}

/** The same answer again and again, each time with one field that isn't true. In a list, each row's fields. */
export function liesAbout(answer: unknown): readonly Lie[] {
  if (Array.isArray(answer)) {
    return answer.flatMap((row, place) =>
      liesAbout(row).map((lie) => ({ what: `${place}.${lie.what}`, answer: answer.with(place, lie.answer) })),
    );
  }
  return isJsonObject(answer)
    ? Object.keys(answer).flatMap((name) =>
        falseValues(answer[name]).map((value) => ({
          what: `${name} = ${JSON.stringify(value)}`,
          answer: { ...answer, [name]: value } satisfies JsonObject,
        })),
      )
    : [];
}

function falseValues(value: unknown): readonly unknown[] {
  if (typeof value === 'boolean') {
    return [!value, null];
  }
  const text = `${value}`;
  if (/^\d+(\.\d+)?$/.test(text)) {
    const half = Number(text) / 2;
    const few = [1, Number.isInteger(half) ? half : half.toFixed(4), 10 ** 15];
    return typeof value === 'number' ? few.map(Number) : few.map(String);
  }
  // One other letter, which is how addresses, networks and names are mistaken for each other.
  const letter = text.at(-2) === 'a' ? 'b' : 'a';
  return [null, text.slice(0, -2) + letter + text.slice(-1)];
}
