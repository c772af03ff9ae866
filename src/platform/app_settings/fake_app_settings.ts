import type { AppSettings } from './app_settings';

export class FakeAppSettings implements AppSettings {
  /** Null for an installation without the file. */
  env: string | null = null;

  async readEnv(): Promise<string> {
    if (this.env === null) {
      throw new Error('ENOENT: .env');
    }
    return this.env;
  }
}
