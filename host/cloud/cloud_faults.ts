import { setTimeout as wait } from 'node:timers/promises';
import { ChannelError } from '#/platform/channels/channels';
import type { HostControls } from '../services/host_service';

/** What goes wrong with the cloud, until the next command "cloud_store.disturb" names others. */
export interface CloudFault {
  /** Of the app's call, such as "put"; left out: of every call. */
  readonly method?: string;
  /** How many calls it meets; left out: all. */
  readonly times?: number;
  /** The call does nothing and fails so. */
  readonly error?: { readonly code: string; readonly message?: string; readonly retryAfterMs?: number };
  /** The call is done, and then fails so: its answer was lost. */
  readonly lateError?: { readonly code: string };
  readonly delayMs?: number;
  /** The process of the folder hangs, and is given up after so many milliseconds. */
  readonly hangsMs?: number;
  /** Lists answer what they did when this fault began. */
  readonly oldLists?: boolean;
  /** Comes in place of the real answer. */
  readonly answer?: unknown;
  /** One byte of what is fetched is another one. */
  readonly spoilsBytes?: boolean;
}

type Call = (method: string, values: readonly unknown[]) => Promise<unknown>;

interface ActiveFault {
  readonly fault: CloudFault;
  readonly lists: ReadonlyMap<unknown, unknown>;
  left: number;
}

/** The same calls, with the faults that a test asks for. Without any, nothing is added. */
export function withCloudFaults(
  controls: HostControls,
  call: Call,
  hang: (limitMs: number) => Promise<unknown>,
): Call {
  let active: readonly ActiveFault[] = [];

  controls.on('cloud_store.disturb', async (value) => {
    active = [];
    active = await Promise.all(
      (value as readonly CloudFault[]).map(async (fault) => ({
        fault,
        left: fault.times ?? Number.POSITIVE_INFINITY,
        lists: new Map(
          fault.oldLists
            ? await Promise.all(
                ['generation', 'keyset'].map(async (kind) => [kind, await call('list', [kind])] as const),
              )
            : [],
        ),
      })),
    );
  });

  return async (method, values) => {
    const met = active.find(
      ({ fault, left }) =>
        left > 0 &&
        (fault.method ?? method) === method &&
        (!fault.oldLists || method === 'list') &&
        (!fault.spoilsBytes || method === 'fetch'),
    );
    if (!met) {
      return call(method, values);
    }
    met.left -= 1;
    return disturbed(met, () => call(method, values), values, hang);
  };
}

async function disturbed(
  { fault, lists }: ActiveFault,
  call: () => Promise<unknown>,
  [kind]: readonly unknown[],
  hang: (limitMs: number) => Promise<unknown>,
): Promise<unknown> {
  await wait(fault.delayMs ?? 0);
  if (fault.hangsMs !== undefined) {
    return hang(fault.hangsMs);
  }
  if (fault.error) {
    const { code, message, retryAfterMs } = fault.error;
    throw new ChannelError(code, message, retryAfterMs === undefined ? null : { retryAfterMs });
  }
  if (fault.oldLists) {
    return lists.get(kind);
  }
  if ('answer' in fault) {
    return fault.answer;
  }
  const answer = await call();
  if (fault.lateError) {
    throw new ChannelError(fault.lateError.code);
  }
  if (fault.spoilsBytes) {
    const { bytes } = answer as { readonly bytes: Uint8Array };
    bytes[0] = (bytes[0] ?? 0) ^ 1;
  }
  return answer;
}
