import { isJsonObject } from '#/core/utils/json_object';
import { writeJson } from '#/core/utils/write_json';

const step = '  ';
/** In characters. Further in, a page could make a few megabytes into gigabytes. */
const deepestIndent = 40;

/** JSON for people, with all digits of large integers. */
export function indentedJson(value: unknown, indent = ''): string {
  const inner = indent.length < deepestIndent ? `${indent}${step}` : indent;
  const [opening, closing, lines] = Array.isArray(value)
    ? ['[', ']', value.map((item) => indentedJson(item, inner))]
    : isJsonObject(value)
      ? [
          '{',
          '}',
          Object.entries(value).map(
            ([name, member]) => `${JSON.stringify(name)}: ${indentedJson(member, inner)}`,
          ),
        ]
      : ['', '', []];
  if (lines.length === 0) {
    return opening === '' ? writeJson(value) : `${opening}${closing}`;
  }
  return `${opening}\n${lines.map((line) => `${inner}${line}`).join(',\n')}\n${indent}${closing}`;
}
