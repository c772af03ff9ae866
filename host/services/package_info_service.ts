import type { PackageInfoHost } from '#/platform/package_info/package_info_host';
import packageJson from '../../package.json' with { type: 'json' };
import type { HostEnvironment, HostService } from './host_service';

export function createPackageInfoService(_environment: HostEnvironment): HostService<PackageInfoHost> {
  return {
    connect: () => ({
      read: async () => ({
        appName: 'Rivevir Ovuvor',
        packageName: 'doz.iredarezavovi.ziv',
        version: packageJson.version,
        buildNumber: '1',
      }),
    }),
  };
}
