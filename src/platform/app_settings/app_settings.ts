export interface AppSettings {
  /** The text of the ".env" file that belongs to this installation; rejects when there is none to read. */
  readEnv(): Promise<string>;
}
