import type { ActivityItem } from '#/core/wallet/activity_item';
import { localDayOf } from '#/design_system/figures/activity_time';
import { Value } from '#/toolkit/value';

export class ActivityDayHeaderEntry extends Value<{
  readonly day: Date;
  /** The row right below. A day can have several headers. */
  readonly first: ActivityItem;
}> {}

export class ActivityRowEntry extends Value<{ readonly item: ActivityItem }> {}

export type ActivityEntry = ActivityDayHeaderEntry | ActivityRowEntry;

/** The rows as they come, with a header wherever another day begins. */
export function sectionActivityByDay(
  items: readonly ActivityItem[],
  now = new Date(),
): readonly ActivityEntry[] {
  const entries: ActivityEntry[] = [];
  let last: LocalDay | null = null;
  for (const item of items) {
    const time = timeOf(item, now);
    if (!last?.includes(time)) {
      last = new LocalDay(time);
      entries.push(new ActivityDayHeaderEntry({ day: last.start, first: item }));
    }
    entries.push(new ActivityRowEntry({ item }));
  }
  return entries;
}

/** What waits to be mined is today's, whenever it was sent; so is what has no time. */
function timeOf({ transfer }: ActivityItem, now: Date): Date {
  const isDated = transfer.confirmations > 0 && transfer.timestamp.getTime() > 0;
  return isDated ? transfer.timestamp : now;
}

/** Most rows are of the same day as the one before, and looking that up in the calendar takes long. */
class LocalDay {
  readonly start: Date;
  readonly #end: Date;

  constructor(time: Date) {
    this.start = localDayOf(time);
    this.#end = new Date(this.start.getFullYear(), this.start.getMonth(), this.start.getDate() + 1);
  }

  includes(time: Date): boolean {
    return time >= this.start && time < this.#end;
  }
}
