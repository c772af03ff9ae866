import { SnoozeStore } from './snooze_store';

/** For the home screen's offer to shield transparent funds. */
export class ShieldNudgeStore extends SnoozeStore {
  protected readonly keyPrefix = 'shield_nudge_snoozed_until_';
}
