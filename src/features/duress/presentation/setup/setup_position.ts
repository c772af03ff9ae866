/*
 * Works out the numbers for the step bar from the mode and the biometrics question.
 */
import type { StepPosition } from '#/design_system/steps/step_bar';
import type { DuressSetupState, DuressSetupStep } from './duress_setup_state';

/** Where the step stands among those that this person goes through. */
export function setupPosition(state: DuressSetupState): StepPosition {
  const steps: DuressSetupStep[] = [
    ...(state.mode === 'changePin' ? [] : (['intro'] as const)),
    ...(['currentPin', 'pin', 'confirm'] as const),
    ...(state.mode === 'create' ? (['decoys'] as const) : []),
    ...(state.asksAboutBiometrics ? (['biometrics'] as const) : []),
  ];
  // 'working' and 'done' aren't listed and stay at the last place: of six steps, -1 becomes index
  // 5.
  const index = steps.indexOf(state.step);
  return { count: steps.length, index: index < 0 ? steps.length - 1 : index };
}
