import { ChannelError, MissingChannelError } from './channels';

/** What the device's end of one channel answers, by method. */
export type ChannelMethods = Readonly<Record<string, (value: unknown) => unknown>>;

/** One call of the app. Whatever goes wrong in a method reaches the app as a `ChannelError`. */
export async function answerCall(
  channel: string,
  methods: ChannelMethods | undefined,
  method: string,
  value: unknown,
): Promise<unknown> {
  const answer = methods && Object.hasOwn(methods, method) ? methods[method] : undefined;
  if (!answer) {
    throw new MissingChannelError(`No implementation found for method ${method} on channel ${channel}`);
  }
  try {
    return await answer(value);
  } catch (error) {
    throw error instanceof ChannelError
      ? error
      : new ChannelError('error', error instanceof Error ? error.message : String(error));
  }
}
