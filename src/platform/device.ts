import { token } from '#/toolkit/locator';
import type { AppSettings } from './app_settings/app_settings';
import type { Audio } from './audio/audio';
import type { Camera, ImagePicker } from './camera/camera';
import type { Channels } from './channels/channels';
import type { Clipboard } from './clipboard/clipboard';
import type { DeviceClock } from './clock/device_clock';
import type { Connectivity } from './connectivity/connectivity';
import type { Databases } from './databases/databases';
import type { Engines } from './engines/engines';
import type { FileSystem } from './files/file_system';
import type { Haptics } from './haptics/haptics';
import type { HttpClientFactory } from './http/http_client';
import type { BackgroundJobs } from './jobs/background_jobs';
import type { AppLifecycle } from './lifecycle/app_lifecycle';
import type { LinkOpener } from './links/link_opener';
import type { LocalAuth } from './local_auth/local_auth';
import type { PackageInfo } from './package_info/package_info';
import type { Preferences } from './preferences/preferences';
import type { ScreenControl } from './screen/screen_control';
import type { SecretStore } from './secret_store/secret_store';
import type { ShareSheet } from './sharing/share_sheet';
import type { Sockets } from './sockets/sockets';
import type { ViewMetrics } from './view_metrics/view_metrics';
import type { WebSockets } from './web_sockets/web_sockets';
import type { WebViews } from './web_views/web_views';

/** Everything that the app asks of the device it runs on. No other module knows which device that is. */
export interface Device {
  readonly appSettings: AppSettings;
  readonly audio: Audio;
  readonly camera: Camera;
  readonly channels: Channels;
  readonly clipboard: Clipboard;
  readonly clock: DeviceClock;
  readonly connectivity: Connectivity;
  readonly databases: Databases;
  readonly engines: Engines;
  readonly files: FileSystem;
  readonly haptics: Haptics;
  readonly http: HttpClientFactory;
  readonly imagePicker: ImagePicker;
  readonly jobs: BackgroundJobs;
  readonly lifecycle: AppLifecycle;
  readonly links: LinkOpener;
  readonly localAuth: LocalAuth;
  readonly packageInfo: PackageInfo;
  readonly preferences: Preferences;
  readonly screen: ScreenControl;
  readonly secretStore: SecretStore;
  readonly shareSheet: ShareSheet;
  readonly sockets: Sockets;
  readonly viewMetrics: ViewMetrics;
  readonly webSockets: WebSockets;
  readonly webViews: WebViews;
}

export const deviceToken = token<Device>('Device');
