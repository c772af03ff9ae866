import type { App } from './app';

/** From a page of the settings. */
export async function backToHome(app: App): Promise<void> {
  for (let step = 0; step < 2; step++) {
    await app.back();
    await app.overflow(); // Waits until the page has come to rest.
  }
}
