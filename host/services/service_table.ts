import { createDatabasesService } from '../storage/databases_service';
import { createFilesService } from '../storage/files_service';
import { createPreferencesService } from '../storage/preferences_service';
import { createSecretStoreService } from '../storage/secret_store_service';
import { createAppSettingsService } from './app_settings_service';
import { createChannelsService } from './channels_service';
import { createClockService } from './clock_service';
import { createConnectivityService } from './connectivity_service';
import { createEnginesService } from './engines_service';
import type { HostEnvironment, HostServiceTable } from './host_service';
import { createHttpService } from './http_service';
import { createLinksService } from './links_service';
import { createPackageInfoService } from './package_info_service';
import { createSocketsService } from './sockets_service';
import { createWebSocketsService } from './web_sockets_service';
import { createWebViewsService } from './web_views_service';

export function createServiceTable(environment: HostEnvironment): HostServiceTable {
  return {
    appSettings: createAppSettingsService(environment),
    channels: createChannelsService(environment),
    clock: createClockService(environment),
    connectivity: createConnectivityService(environment),
    databases: createDatabasesService(environment),
    engines: createEnginesService(environment),
    files: createFilesService(environment),
    http: createHttpService(environment),
    links: createLinksService(environment),
    packageInfo: createPackageInfoService(environment),
    preferences: createPreferencesService(environment),
    secretStore: createSecretStoreService(environment),
    sockets: createSocketsService(environment),
    webSockets: createWebSocketsService(environment),
    webViews: createWebViewsService(environment),
  };
}
