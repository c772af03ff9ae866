export interface Clipboard {
  /** Rejects when the text did not reach the clipboard. */
  writeText(text: string): Promise<void>;
  /** Null when the clipboard holds no text that the app may read. */
  readText(): Promise<string | null>;
}
