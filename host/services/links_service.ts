import { spawn } from 'node:child_process';
import type { LinksHost } from '#/platform/links/links_host';
import type { HostEnvironment, HostService } from './host_service';

const allowedSchemes: readonly string[] = ['https:', 'http:', 'mailto:', 'tel:', 'sms:'];

/** An opener that is still running by then has found an app; some stay until that app is closed. */
const patience = 3_000;

export function createLinksService(
  _environment: HostEnvironment,
  openerOf: (url: string) => readonly [program: string, ...values: string[]] = systemOpener,
): HostService<LinksHost> {
  return {
    connect: () => ({
      async open(text) {
        const url = URL.canParse(text) ? new URL(text) : null;
        if (!url || !allowedSchemes.includes(url.protocol) || attachesFiles(url)) {
          return false;
        }
        return run(openerOf(asOneWord(url.href)));
      },
    }),
  };
}

/** Some mail programs add any file of this computer that a link names. */
function attachesFiles(url: URL): boolean {
  return url.protocol === 'mailto:' && [...url.searchParams.keys()].some((key) => /^attach/i.test(key));
}

/**
 * A parsed address starts with its scheme, so no program takes it for an option. Quotes and spaces, which some
 * schemes leave as they are, would end the word in the command that the system keeps for its mail program.
 */
function asOneWord(href: string): string {
  return href.replace(/["'`\\<>^{|}\s]/g, (sign) => `%${sign.charCodeAt(0).toString(16).padStart(2, '0')}`);
}

function systemOpener(url: string): readonly [program: string, ...values: string[]] {
  switch (process.platform) {
    case 'darwin':
      return ['open', url];
    case 'win32':
      return ['rundll32', 'url.dll,FileProtocolHandler', url];
    default:
      return ['xdg-open', url];
  }
}

/** True when the program took the address, false when it says that nothing opens it. */
function run([program, ...values]: readonly [string, ...string[]]): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const opener = spawn(program, values, { detached: true, stdio: 'ignore', shell: false });
    const timer = setTimeout(() => resolve(true), patience);
    opener.once('error', (error) => {
      clearTimeout(timer);
      reject(new Error(`Could not start "${program}": ${error.message}`));
    });
    opener.once('exit', (code) => {
      clearTimeout(timer);
      resolve(code === 0);
    });
    opener.unref();
  });
}
