const levels = ['debug', 'info', 'warning', 'error'] as const;

export type LogLevel = (typeof levels)[number];

export interface LogLine {
  readonly level: LogLevel;
  readonly message: string;
  readonly error: unknown;
}

export type LogOutput = (line: LogLine) => void;

const print: LogOutput = ({ level, message, error }) => {
  const method = level === 'warning' ? 'warn' : level;
  const text = `${new Date().toISOString().slice(11, 23)} ${message}`;
  console[method](...(error === undefined ? [text] : [text, error]));
};

const discard: LogOutput = () => {};

/** Release builds print nothing, test runs only what they ask for with `init`. */
const defaultOutput = import.meta.env.DEV && import.meta.env.MODE !== 'test' ? print : discard;

let output = defaultOutput;

function log(level: LogLevel, message: string, error?: unknown): void {
  if (levels.indexOf(level) >= levels.indexOf(AppLogger.minLevel)) {
    output({ level, message, error });
  }
}

/**
 * The one way to write diagnostic lines: one line an event, "Component: what happened". Errors are quoted by their
 * text or type name; seeds, passwords, PINs and service keys never get into a line.
 *
 *     AppLogger.w(`CloudBackup: sweep failed (ignored): ${error}`);
 *
 * A test reads the lines with `AppLogger.init((line) => lines.push(line.message))` and ends that with `init()`.
 */
export const AppLogger = {
  minLevel: 'debug' as LogLevel,

  /** Says where lines go. Lines written before the first call go to the default output as well. */
  init(to: LogOutput = defaultOutput): void {
    output = to;
  },

  d: (message: string): void => log('debug', message),
  i: (message: string): void => log('info', message),
  w: (message: string): void => log('warning', message),
  e: (message: string, error?: unknown): void => log('error', message, error),
};
