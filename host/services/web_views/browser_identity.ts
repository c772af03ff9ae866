import type { DevToolsValues } from '../../browser/devtools_pipe';

const platforms: Partial<Record<NodeJS.Platform, string>> = { darwin: 'macOS', win32: 'Windows' };

/** Beside the old name of a browser there are new ones, which would still say that it has no window. */
export function browserIdentity(userAgent: string): DevToolsValues {
  const version = /Chrome\/(\d+)/.exec(userAgent)?.[1] ?? '';
  const brands = [
    { brand: 'Chromium', version },
    // All of them name one that doesn't exist, so that no site relies on the list.
    { brand: 'Not_A Brand', version: '24' },
  ];
  return {
    userAgent,
    userAgentMetadata: {
      brands,
      fullVersionList: brands.map(({ brand, version }) => ({ brand, version: `${version}.0.0.0` })),
      platform: platforms[process.platform] ?? 'Linux',
      platformVersion: '',
      architecture: process.arch === 'arm64' ? 'arm' : 'x86',
      model: '',
      mobile: false,
    },
  };
}
