import type { AppSettingsHost } from './app_settings/app_settings_host';
import type { ChannelsHost, ChannelsHostEvents } from './channels/channels_host';
import type { ClockHost, ClockHostEvents } from './clock/clock_host';
import type { ConnectivityHost } from './connectivity/connectivity_host';
import type { DatabasesHost } from './databases/databases_host';
import type { EnginesHost, EnginesHostEvents } from './engines/engines_host';
import type { FilesHost } from './files/files_host';
import type { HttpHost } from './http/http_host';
import type { LinksHost } from './links/links_host';
import type { PackageInfoHost } from './package_info/package_info_host';
import type { PreferencesHost } from './preferences/preferences_host';
import type { SecretStoreHost } from './secret_store/secret_store_host';
import type { SocketsHost } from './sockets/sockets_host';
import type { WebSocketsHost } from './web_sockets/web_sockets_host';
import type { WebViewsHost, WebViewsHostEvents } from './web_views/web_views_host';

/**
 * What the host answers, one object a service. A member is called over the bridge as "service.method":
 * arguments and results are plain values (text, numbers, bigint, bytes, null, arrays, Map, plain objects)
 * or errors listed in `wire/error_classes`.
 */
export interface HostServices {
  readonly appSettings: AppSettingsHost;
  readonly channels: ChannelsHost;
  readonly clock: ClockHost;
  readonly connectivity: ConnectivityHost;
  readonly databases: DatabasesHost;
  readonly engines: EnginesHost;
  readonly files: FilesHost;
  readonly http: HttpHost;
  readonly links: LinksHost;
  readonly packageInfo: PackageInfoHost;
  readonly preferences: PreferencesHost;
  readonly secretStore: SecretStoreHost;
  readonly sockets: SocketsHost;
  readonly webSockets: WebSocketsHost;
  readonly webViews: WebViewsHost;
}

/** What the host tells the page unasked: event name to the values it carries. */
export interface HostEvents
  extends ChannelsHostEvents,
    ClockHostEvents,
    EnginesHostEvents,
    WebViewsHostEvents {}
