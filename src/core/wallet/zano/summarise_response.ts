const longest = 300;

/** An answer of the engine for the log. */
export function summariseResponse(text: string): string {
  if (text === '') {
    return '<empty response — FFI-level failure>';
  }
  return text.length > longest ? `${text.slice(0, longest)}…` : text;
}
