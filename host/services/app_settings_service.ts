/*
 * Gives pages the text of the settings file, or the text that a control command has put in its
 * place until the command sends null.
 */
import { parseEnv } from '#/config/env';
import type { AppSettingsHost } from '#/platform/app_settings/app_settings_host';
import { readEnvFile } from '../env_file';
import type { HostEnvironment, HostService } from './host_service';

export function createAppSettingsService({
  projectFolder,
  controls,
  log,
}: HostEnvironment): HostService<AppSettingsHost> {
  let replacement: string | null = null;
  controls.on('app_settings.set_env', (text) => {
    replacement = text === null ? null : String(text);
  });
  return {
    connect: () => ({
      async readEnv() {
        // With `??` an empty replacement still counts, as an empty file; only null falls back to
        // the disk.
        const text = replacement ?? (await readEnvFile(projectFolder));
        // The pattern needs a line that starts with something other than `#`, so an empty file or
        // one of comments alone brings no warning.
        if (/^\s*[^\s#]/m.test(text) && parseEnv(text).size === 0) {
          log.warn('The file ".env" holds no setting. Each is a line like KEY=value.');
        }
        return text;
      },
    }),
  };
}
