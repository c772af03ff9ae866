import { errorClasses } from './error_classes';

/** An error as plain values, for roads that carry no classes. */
export interface ErrorRecord {
  readonly name: string;
  readonly message: string;
  readonly stack: string | null;
  readonly fields: Readonly<Record<string, unknown>>;
}

export function errorToRecord(error: unknown): ErrorRecord {
  if (!(error instanceof Error)) {
    return { name: 'Error', message: String(error), stack: null, fields: {} };
  }
  const fields: Record<string, unknown> = {};
  for (const [key, value] of Object.entries(error)) {
    if (key !== 'name' && key !== 'message' && key !== 'stack' && typeof value !== 'function') {
      fields[key] = value;
    }
  }
  return { name: error.name, message: error.message, stack: error.stack ?? null, fields };
}

/** An unknown name gives a plain `Error` that still carries the name and the fields. */
export function errorFromRecord(record: ErrorRecord): Error {
  const known = Object.hasOwn(errorClasses, record.name) ? errorClasses[record.name] : undefined;
  // Made by `Error` itself and not by `Object.create`: only such an object is printed as an error.
  const error = new Error(record.message);
  Object.setPrototypeOf(error, (known ?? Error).prototype);
  const define = (key: string, value: unknown, enumerable: boolean) =>
    Object.defineProperty(error, key, { value, enumerable, writable: true, configurable: true });
  define('stack', record.stack ?? `${record.name}: ${record.message}`, false);
  define('name', record.name, false);
  for (const [key, value] of Object.entries(record.fields)) {
    define(key, value, true);
  }
  return error;
}
