import { setTimeout as wait } from 'node:timers/promises';
import type { ZcashCalls } from '#/platform/engines/zcash_calls';
import { describeError } from '../describe_error';
import type { Engine } from '../engine';
import { EngineRefusal } from '../engine_refusal';
import type { PracticeSettings } from './practice_settings';

export type ZcashAnswers = {
  readonly [Name in keyof ZcashCalls]: (
    ...values: Parameters<ZcashCalls[Name]>
  ) => ReturnType<ZcashCalls[Name]> | Promise<ReturnType<ZcashCalls[Name]>>;
};

/** Adds the delays and failures that a test asked for. Whatever goes wrong is told in words for people. */
export function withTroubles(
  answers: ZcashAnswers,
  settings: () => PracticeSettings,
  reportTrouble: (text: string) => void,
): Engine['methods'] {
  const answer = async (name: keyof ZcashCalls, values: readonly unknown[]) => {
    const { delays = {}, failures = {}, lostAnswers = {} } = settings();
    const work = answers[name] as (...given: readonly unknown[]) => unknown;
    try {
      refuseIf(failures[name]);
      const value = await work(...values);
      refuseIf(lostAnswers[name]);
      return value;
    } catch (error) {
      if (error instanceof EngineRefusal) {
        throw error;
      }
      reportTrouble(`goes on after ${describeError(error)}`);
      throw new EngineRefusal(`The engine failed${reasonOf(error)}`);
    } finally {
      await wait(delays[name] ?? 0);
    }
  };
  return Object.fromEntries(
    (Object.keys(answers) as (keyof ZcashCalls)[]).map((name) => [
      name,
      (...values: never[]) => answer(name, values),
    ]),
  );
}

function refuseIf(complaint: string | undefined): void {
  if (complaint !== undefined) {
    throw new EngineRefusal(complaint);
  }
}

/** The system's own name for the trouble, such as ENOSPC for a full disk. The rest of the text may hold a path. */
export function reasonOf(error: unknown): string {
  const { code } = error as NodeJS.ErrnoException;
  return code === undefined ? '.' : ` (${code}).`;
}
