import type { App } from './app';
import { readyPin } from './ready_folder';

export const duressPin = '246800';
/** Wallets are made meanwhile. */
export const longestDecoyWorkMs = 40_000;

/** From the home page to where the decoys are made. */
export async function beginDuressSetUp(app: App): Promise<void> {
  await app.key('home_header_settings').tap();
  await app.key('settings_duress').tap();
  await app.key('duress_intro_cta').tap();
  for (const pin of [readyPin, duressPin, duressPin]) {
    await app.enterPin(pin);
  }
  await app.key('duress_decoys_cta').tap();
}

/** From the home page to the page of the duress mode. */
export async function setUpDuress(app: App): Promise<void> {
  await beginDuressSetUp(app);
  await app.key('duress_done_cta').tap({ timeout: longestDecoyWorkMs });
  await app.shows('duress_status', 'Duress mode is on');
}

/** Someone else takes the phone two minutes later. */
export async function lock(app: App): Promise<void> {
  await app.background();
  await app.advanceClock(120_000);
  await app.resume();
  await app.text('Welcome back').waitFor();
}
