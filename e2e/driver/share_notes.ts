import type { App } from './app';

/** The open wallet begins to share its notes, under this name. It goes to the settings and back to the home. */
export async function shareNotes(app: App, name: string, pin: string): Promise<void> {
  await app.key('home_header_settings').tap();
  // The settings that were open before may still be on their way out.
  await app.key('settings_shared_notes').last().tap();
  await app.key('shared_notes_name_field').fill(name);
  await app.key('shared_notes_toggle').tap();
  await app.enterPin(pin);
  await app.page.locator('[data-key="shared_notes_toggle"][aria-checked="true"]').waitFor();
  await app.back();
  await app.back();
}
