import type { AppSettingsHost } from '#/platform/app_settings/app_settings_host';
import { readEnvFile } from '../env_file';
import type { HostEnvironment, HostService } from './host_service';

export function createAppSettingsService({
  projectFolder,
  controls,
}: HostEnvironment): HostService<AppSettingsHost> {
  let replacement: string | null = null;
  controls.on('app_settings.set_env', (text) => {
    replacement = text === null ? null : String(text);
  });
  return {
    connect: () => ({
      readEnv: async () => replacement ?? readEnvFile(projectFolder),
    }),
  };
}
