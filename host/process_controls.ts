/*
 * Lets the parent process steer this one over Node's IPC channel. Services register handlers by
 * command name; a message runs the handler of that name, and the reply carries the message's `id`,
 * so that the parent can match replies to commands that overlap.
 */
import { inspect } from 'node:util';
import type { HostControls } from './services/host_service';

interface ControlCommand {
  readonly id: number;
  readonly command: string;
  readonly value?: unknown;
}

/** Commands of the process that started this one. Without such a channel nobody can give any. */
export function createProcessControls(): HostControls {
  const handlers = new Map<string, (value: unknown) => unknown>();
  // Being async, it turns a missing handler or a synchronous throw into a rejection, which goes
  // back as `error`.
  const run = async ({ command, value }: ControlCommand) => {
    const handler = handlers.get(command);
    if (!handler) {
      throw new Error(`No control command "${command}"`);
    }
    return handler(value);
  };
  if (process.send) {
    process.on('message', (message: ControlCommand) => {
      run(message).then(
        (result) => process.send?.({ id: message.id, result }),
        (error) =>
          process.send?.({ id: message.id, error: error instanceof Error ? error.message : inspect(error) }),
      );
    });
  }
  // A later handler for the same command replaces the earlier one.
  return { on: (command, handler) => handlers.set(command, handler) };
}
