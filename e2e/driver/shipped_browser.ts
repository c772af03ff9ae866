import { execFile } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import { copyFile, mkdir, mkdtemp, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';

export interface BrowserProgram {
  readonly executablePath: string;
  readonly env: Readonly<Record<string, string>>;
}

const project = fileURLToPath(new URL('../../', import.meta.url));
const modules = join(project, 'node_modules');

/** The package brings a program for this kind of machine only. */
export const hasShippedBrowser = process.platform === 'linux' && process.arch === 'x64';

/** It brings none of its own, and addresses are set in one. */
const monospacedFonts = ['DejaVuSansMono.ttf', 'DejaVuSansMono-Bold.ttf'];

const fontSettings = `<?xml version="1.0"?>
<!DOCTYPE fontconfig SYSTEM "fonts.dtd">
<fontconfig>
  <dir prefix="relative">fonts/fonts</dir>
  <alias binding="same"><family>monospace</family><prefer><family>DejaVu Sans Mono</family></prefer></alias>
  <alias binding="same"><family>sans-serif</family><prefer><family>Open Sans</family></prefer></alias>
</fontconfig>
`;

/**
 * The browser inside the package `@sparticuz/chromium`, unpacked once for each installation. It runs with the
 * libraries and the font of the package, on every machine: so it needs nothing of the system, and text is as
 * wide here as in CI.
 */
export async function shippedBrowser(): Promise<BrowserProgram> {
  const packageJson = await readFile(join(modules, '@sparticuz/chromium/package.json'), 'utf8');
  const { version } = JSON.parse(packageJson) as { version: string };
  const folder = join(modules, '.cache', `test-browser-${version}`);
  if (!existsSync(folder)) {
    await unpack(folder);
  }
  return {
    executablePath: join(folder, 'chromium'),
    env: {
      LD_LIBRARY_PATH: join(folder, 'al2023', 'lib'),
      FONTCONFIG_FILE: join(folder, 'fonts.conf'),
    },
  };
}

/** Without a screen the browser has no windows for apps, so it opens their page as any other. */
const pageOfApp = `
for flag in "$@"; do
  case "$flag" in --app=*) page="\${flag#--app=}" ;; esac
done
`;

/** A program that starts the browser without a screen. */
export async function shippedBrowserProgram(): Promise<string> {
  const { executablePath, env } = await shippedBrowser();
  const variables = Object.entries(env).map(([name, value]) => `export ${name}='${value}'\n`);
  const program = join(dirname(executablePath), 'start_app.sh');
  // It appears whole: several tests may write it at once, also two of one process.
  const written = `${program}.${randomUUID()}`;
  await writeFile(
    written,
    `#!/bin/sh\n${variables.join('')}${pageOfApp}exec '${executablePath}' --headless --no-sandbox "$@" $page\n`,
    { mode: 0o700 },
  );
  await rename(written, program);
  return program;
}

/** The folder appears whole or not at all: several test processes may unpack at once. */
async function unpack(folder: string): Promise<void> {
  await mkdir(join(folder, '..'), { recursive: true });
  const staging = await mkdtemp(`${folder}.`);
  try {
    // The package unpacks into the temporary folder, and its libraries only for the system named here.
    await promisify(execFile)(
      process.execPath,
      ['--input-type=module', '-e', 'await (await import("@sparticuz/chromium")).default.executablePath()'],
      { cwd: project, env: { TMPDIR: staging, AWS_EXECUTION_ENV: 'AWS_Lambda_nodejs20.x' } },
    );
    for (const font of monospacedFonts) {
      await copyFile(join(modules, 'dejavu-fonts-ttf/ttf', font), join(staging, 'fonts/fonts', font));
    }
    await writeFile(join(staging, 'fonts.conf'), fontSettings);
    await rename(staging, folder);
  } catch (error) {
    await rm(staging, { recursive: true, force: true });
    if (!existsSync(folder)) {
      throw error;
    }
  }
}
