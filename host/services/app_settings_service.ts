import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { AppSettingsHost } from '#/platform/app_settings/app_settings_host';
import type { HostEnvironment, HostService } from './host_service';

export function createAppSettingsService({ projectFolder }: HostEnvironment): HostService<AppSettingsHost> {
  return {
    connect: () => ({
      readEnv: () => readFile(join(projectFolder, '.env'), 'utf8'),
    }),
  };
}
