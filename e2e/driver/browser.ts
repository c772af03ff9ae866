import { type Browser, chromium, selectors } from 'playwright-core';
import { findBrowsers } from '../../host/browser/browser';
import { type BrowserProgram, hasShippedBrowser, shippedBrowser } from './shipped_browser';

selectors.setTestIdAttribute('data-key');

export interface BrowserOptions {
  /** A video (.y4m or .mjpeg) that the camera sees, over and over. Without one there is no camera. */
  readonly camera?: string;
}

/** Starts a browser without a window. Playwright ends it together with this process. */
export async function launchBrowser({ camera }: BrowserOptions = {}): Promise<Browser> {
  const { executablePath, env } = await browserProgram();
  return chromium.launch({
    executablePath,
    env: { ...process.env, ...env },
    args: camera
      ? [
          '--use-fake-ui-for-media-stream',
          '--use-fake-device-for-media-stream',
          `--use-file-for-fake-video-capture=${camera}`,
        ]
      : [],
  });
}

async function browserProgram(): Promise<BrowserProgram> {
  const { RIVEVIR_BROWSER: chosen } = process.env;
  if (hasShippedBrowser && !chosen) {
    return shippedBrowser();
  }
  const executablePath = chosen || findBrowsers()[0];
  if (!executablePath) {
    throw new Error(
      'Whole-app tests need a browser of the Chromium family: install one, or name it in RIVEVIR_BROWSER.',
    );
  }
  return { executablePath, env: {} };
}
