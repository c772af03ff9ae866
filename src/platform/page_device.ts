/*
 * Puts together the one object through which the app reaches its device. Some parts work with the
 * browser alone, others go through the host's link or one of its services. Clock, preferences and
 * package details are awaited first; the parts built on them follow, and the same instances are
 * shared between them and the returned device.
 */
import { WebAudio } from './audio/web_audio';
import { WebCamera } from './camera/web_camera';
import { WebImagePicker } from './camera/web_image_picker';
import { backupFile, backupFileChannel } from './channels/backup_file';
import { HostChannels } from './channels/host_channels';
import { sensitiveClipboard, sensitiveClipboardChannel } from './channels/sensitive_clipboard';
import { WebClipboard } from './clipboard/web_clipboard';
import { HostClock } from './clock/host_clock';
import { HostConnectivity } from './connectivity/host_connectivity';
import { HostDatabases } from './databases/host_databases';
import type { Device } from './device';
import { HostEngines } from './engines/host_engines';
import { HostFileSystem } from './files/host_file_system';
import { WebHaptics } from './haptics/web_haptics';
import type { HostLink } from './host_link';
import { hostHttpClients } from './http/host_http_client';
import { WebBackgroundJobs } from './jobs/web_background_jobs';
import { WebAppLifecycle } from './lifecycle/web_app_lifecycle';
import { WebLocalAuth } from './local_auth/web_local_auth';
import { HostPreferences } from './preferences/host_preferences';
import { WebScreenControl } from './screen/web_screen_control';
import { WebShareSheet } from './sharing/web_share_sheet';
import { HostSockets } from './sockets/host_sockets';
import { WebViewMetrics } from './view_metrics/web_view_metrics';
import { HostWebSockets } from './web_sockets/host_web_sockets';
import { LateWebViews } from './web_views/late_web_views';

/** The device behind a page: the browser itself, and the host that served the page. */
export async function createPageDevice(link: HostLink): Promise<Device> {
  const { services } = link;
  // The three don't depend on each other, so they are fetched side by side. If one of them fails,
  // the whole call rejects and there is no device.
  const [clock, preferences, packageInfo] = await Promise.all([
    HostClock.connect(link),
    HostPreferences.load(link),
    services.packageInfo.read(),
  ]);
  // One clipboard for the device, the sensitive channel, the share sheet and the web views.
  const clipboard = new WebClipboard();
  // Takes the same clock that the device hands out: the lifecycle synchronises it before telling
  // of a return, so whoever then reads `clock` finds the time away included.
  const lifecycle = new WebAppLifecycle(clock);
  // Channels with a handler in the page, by name. The one for backup files still calls the host's
  // channel of the same name to save.
  const ownChannels = new Map([
    [sensitiveClipboardChannel, sensitiveClipboard({ clipboard, clock, lifecycle })],
    [backupFileChannel, backupFile((value) => services.channels.invoke(backupFileChannel, 'save', value))],
  ]);
  // Services that already have the shape the device needs, such as `links` and `secretStore`, are
  // passed on as they are; the others get a wrapper. `WebLocalAuth` reads its stored ids without
  // waiting, which is why it is given preferences that have been loaded.
  return {
    appSettings: services.appSettings,
    audio: new WebAudio(),
    camera: new WebCamera(),
    channels: new HostChannels(link, ownChannels),
    clipboard,
    clock,
    connectivity: new HostConnectivity(services.connectivity),
    databases: new HostDatabases(services.databases),
    engines: new HostEngines(link),
    files: new HostFileSystem(link),
    haptics: new WebHaptics(),
    http: hostHttpClients(services.http),
    imagePicker: new WebImagePicker(),
    jobs: new WebBackgroundJobs(),
    lifecycle,
    links: services.links,
    localAuth: new WebLocalAuth(preferences),
    packageInfo,
    preferences,
    screen: new WebScreenControl(),
    secretStore: services.secretStore,
    shareSheet: new WebShareSheet(clipboard),
    sockets: new HostSockets(services.sockets),
    viewMetrics: new WebViewMetrics(),
    webSockets: new HostWebSockets(services.webSockets),
    webViews: new LateWebViews(link, clipboard),
  };
}
