import { FakeAppSettings } from './app_settings/fake_app_settings';
import { FakeAudio } from './audio/fake_audio';
import { FakeCamera, FakeImagePicker } from './camera/fake_camera';
import { FakeChannels } from './channels/fake_channels';
import { FakeClipboard } from './clipboard/fake_clipboard';
import { FakeClock } from './clock/fake_clock';
import { FakeConnectivity } from './connectivity/fake_connectivity';
import { FakeDatabases } from './databases/fake_databases';
import type { Device } from './device';
import { FakeEngines } from './engines/fake_engines';
import { FakeFileSystem } from './files/fake_file_system';
import { FakeHaptics } from './haptics/fake_haptics';
import { FakeHttp } from './http/fake_http';
import { HttpFailure } from './http/http_client';
import { FakeBackgroundJobs } from './jobs/fake_background_jobs';
import { FakeAppLifecycle } from './lifecycle/fake_app_lifecycle';
import { FakeLinkOpener } from './links/fake_link_opener';
import { FakeLocalAuth } from './local_auth/fake_local_auth';
import { fakePackageInfo } from './package_info/fake_package_info';
import { FakePreferences } from './preferences/fake_preferences';
import { FakeScreenControl } from './screen/fake_screen_control';
import { FakeSecretStore } from './secret_store/fake_secret_store';
import { FakeShareSheet } from './sharing/fake_share_sheet';
import { FakeSockets } from './sockets/fake_sockets';
import { FakeViewMetrics } from './view_metrics/fake_view_metrics';
import { FakeWebSockets } from './web_sockets/fake_web_sockets';
import { FakeWebViews } from './web_views/fake_web_views';

export type FakeDevice = ReturnType<typeof newDevice>;

/**
 * A new device in memory, without a network. Give the members that a test needs otherwise:
 *
 *     const device = createFakeDevice({ http: new FakeHttp(answer).clients });
 *     device.clipboard.text = 'an address';
 */
export function createFakeDevice<Given extends Partial<Device> = object>(
  given: Given = {} as Given,
): Omit<FakeDevice, keyof Given> & Given {
  return { ...newDevice(), ...given };
}

function newDevice() {
  const clock = new FakeClock();
  return {
    appSettings: new FakeAppSettings(),
    audio: new FakeAudio(),
    camera: new FakeCamera(),
    channels: new FakeChannels(),
    clipboard: new FakeClipboard(),
    clock,
    connectivity: new FakeConnectivity(),
    databases: new FakeDatabases(),
    engines: new FakeEngines({}),
    files: new FakeFileSystem(() => clock.now()),
    haptics: new FakeHaptics(),
    http: new FakeHttp(({ url }) => {
      throw new HttpFailure('connectionError', `Nothing answers at ${url}`);
    }).clients,
    imagePicker: new FakeImagePicker(),
    jobs: new FakeBackgroundJobs(),
    lifecycle: new FakeAppLifecycle(),
    links: new FakeLinkOpener(),
    localAuth: new FakeLocalAuth(),
    packageInfo: fakePackageInfo,
    preferences: new FakePreferences(),
    screen: new FakeScreenControl(),
    secretStore: new FakeSecretStore(),
    shareSheet: new FakeShareSheet(),
    sockets: new FakeSockets(),
    viewMetrics: new FakeViewMetrics(),
    webSockets: new FakeWebSockets(),
    webViews: new FakeWebViews(),
  } satisfies Device;
}
