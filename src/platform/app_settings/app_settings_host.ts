export interface AppSettingsHost {
  /** The text of the ".env" file that belongs to this installation; an error when there is none. */
  readEnv(): Promise<string>;
}
