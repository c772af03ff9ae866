/** The text with the first of each `[old, new]` replaced, in turn. */
export function replaced(text: string, changes: readonly (readonly string[])[]): string {
  return changes.reduce((changed, [from = '', to = '']) => {
    if (!changed.includes(from)) {
      throw new RangeError(`nothing to replace: ${from}`);
    }
    return changed.replace(from, () => to);
  }, text);
}
