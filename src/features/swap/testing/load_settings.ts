import { onTestFinished } from 'vitest';
import { Env } from '#/config/env';

/** As if they stood in ".env", until the test ends. */
export async function loadSettings(settings: Readonly<Record<string, string>>): Promise<void> {
  const lines = Object.entries(settings).map((setting) => setting.join('='));
  await Env.load(async () => lines.join('\n'));
  onTestFinished(() => Env.load(async () => ''));
}
