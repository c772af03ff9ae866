import type { App } from './app';

/** The phrase of the open wallet, from its home and back to it. */
export async function readPhrase(app: App, pin: string): Promise<string> {
  await app.key('home_header_settings').tap();
  await app.key('settings_view_seed').tap();
  const phrase = await revealPhrase(app, pin);
  await app.back();
  await app.back();
  return phrase;
}

/** On the phrase's own page. */
export async function revealPhrase(app: App, pin: string): Promise<string> {
  await app.enterPin(pin);
  await app.key('seed_view_confirm').tap();
  await app.key('seed_view_reveal').tap();
  await app.key('seed_view_reveal_phrase').tap();
  const words = (await app.key('seed_view_phrase').innerText()).match(/[a-z]+/g) ?? [];
  return words.join(' ');
}

/** From the page of a coin without wallets. */
export async function restoreFrom(app: App, phrase: string): Promise<void> {
  await app.key('wallets_restore').tap();
  await app.key('restore_phrase').fill(phrase);
  await app.key('restore_submit').tap();
}
