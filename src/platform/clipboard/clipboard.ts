export interface Clipboard {
  /** Rejects when the text did not reach the clipboard. */
  writeText(text: string): Promise<void>;
  /** Null when the clipboard holds no text that the app may read. */
  readText(): Promise<string | null>;
  /** Empties the clipboard if what was copied last in the app still lies there, as far as the app may look. */
  takeBack(): Promise<void>;
}
