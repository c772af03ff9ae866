import type { App } from './app';

/** On the keypad in sight: "0.05". */
export async function enterAmount(app: App, amount: string): Promise<void> {
  // Beside the form of purchases and sales, the keypad of swaps stays where it was.
  const seen = app.page.locator(':visible');
  for (const key of amount) {
    await app
      .key(`keypad_${key === '.' ? 'dot' : key}`)
      .and(seen)
      .tap();
  }
}
