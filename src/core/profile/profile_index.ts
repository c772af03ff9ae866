import { Value } from '#/toolkit/value';
import { isJsonObject } from '../utils/json_object';
import { ProfileId } from './profile_id';

interface ProfileIndexFields {
  /** Who is opened by each of the three PINs. Slot 0 is the app PIN and always opens the real profile. */
  readonly slots: ReadonlyArray<ProfileId | null>;
  /** Every decoy profile, with the profile from which it was made. */
  readonly parents: ReadonlyMap<ProfileId, ProfileId>;
  /** The slot whose PIN opened the app last. */
  readonly lastPinSlot: number;
}

/** Each profile has at most one decoy, so they form one chain: the real profile, its decoy, the decoy's decoy. */
const mostDecoys = 2;

/** Says which profiles exist and which PIN opens which. An existing decoy profile without a slot is inactive. */
export class ProfileIndex extends Value<ProfileIndexFields> {
  static readonly initial = new ProfileIndex({
    slots: [ProfileId.real, null, null],
    parents: new Map(),
    lastPinSlot: 0,
  });

  /** Answers the initial index for anything that isn't a sound one. */
  static fromJson(json: unknown): ProfileIndex {
    if (!isJsonObject(json) || json.v !== 1) {
      return ProfileIndex.initial;
    }
    const { slots, parents, lastPinSlot } = json;
    if (!isSlotList(slots) || !isJsonObject(parents) || typeof lastPinSlot !== 'number') {
      return ProfileIndex.initial;
    }
    const links = Object.entries(parents);
    if (!links.every(isLink)) {
      return ProfileIndex.initial;
    }
    const index = new ProfileIndex({ slots, parents: new Map(links), lastPinSlot });
    return isConsistent(index) ? index : ProfileIndex.initial;
  }

  /** The profile that the last PIN opened. The real one when no PIN was entered yet. */
  get lastPinProfile(): ProfileId {
    return this.slots[this.lastPinSlot] ?? ProfileId.real;
  }

  slotOf(id: ProfileId): number | null {
    const slot = this.slots.indexOf(id);
    return slot < 0 ? null : slot;
  }

  isActive(id: ProfileId): boolean {
    return this.slotOf(id) !== null;
  }

  exists(id: ProfileId): boolean {
    return ProfileId.isReal(id) || this.parents.has(id);
  }

  childOf(id: ProfileId): ProfileId | null {
    return [...this.parents.keys()].find((child) => this.parents.get(child) === id) ?? null;
  }

  /** The child, its child and so on. */
  descendantsOf(id: ProfileId): ProfileId[] {
    const descendants: ProfileId[] = [];
    let child = this.childOf(id);
    while (child !== null && descendants.length < 3) {
      descendants.push(child);
      child = this.childOf(child);
    }
    return descendants;
  }

  /** 0 for the real profile, 1 for its decoy. */
  depthOf(id: ProfileId): number {
    let depth = 0;
    let parent = this.parents.get(id);
    while (parent !== undefined && depth < 4) {
      depth += 1;
      parent = this.parents.get(parent);
    }
    return depth;
  }

  /** The slots of the profile and its descendants. */
  slotsHeldBy(id: ProfileId): number[] {
    return [id, ...this.descendantsOf(id)]
      .map((holder) => this.slotOf(holder))
      .filter((slot) => slot !== null);
  }

  /** Adds a new decoy profile, inactive when no slot is given. */
  withChild(id: ProfileId, parent: ProfileId, slot: number | null = null): ProfileIndex {
    ensure(this.exists(parent), 'unknown parent profile');
    ensure(!this.exists(id), 'profile already exists');
    ensure(this.childOf(parent) === null, 'the parent profile already has a decoy');
    // The stored index would be read as the initial one, and every decoy profile be lost.
    ensure(ProfileId.isDecoy(id), 'not the id of a decoy profile');
    ensure(this.parents.size < mostDecoys, 'no further decoy profile is possible');
    const index = this.copyWith({ parents: new Map(this.parents).set(id, parent) });
    return slot === null ? index : index.activate(id, slot);
  }

  /** Lets the PIN of a free decoy slot open the profile. */
  activate(id: ProfileId, slot: number): ProfileIndex {
    ensure(this.parents.has(id), 'unknown decoy profile');
    ensure(!this.isActive(id), 'profile is already active');
    ensure(slot === 1 || slot === 2, 'slot is not a decoy slot');
    ensure(!holdsProfile(this, slot), 'slot is taken');
    return this.copyWith({ slots: this.slots.with(slot, id) });
  }

  /** The profile and its descendants stay, but no PIN opens them. */
  deactivate(id: ProfileId): ProfileIndex {
    ensure(!ProfileId.isReal(id), 'the real profile cannot be deactivated');
    return withSlotsFreed(this, id);
  }

  /** Forgets the profile and its descendants. */
  without(id: ProfileId): ProfileIndex {
    ensure(!ProfileId.isReal(id), 'the real profile cannot be removed');
    const removed = [id, ...this.descendantsOf(id)];
    const kept = [...this.parents].filter(([child]) => !removed.includes(child));
    return withSlotsFreed(this, id).copyWith({ parents: new Map(kept) });
  }

  withLastPinSlot(slot: number): ProfileIndex {
    ensure(holdsProfile(this, slot), 'slot is empty');
    return this.copyWith({ lastPinSlot: slot });
  }

  /** The stored form; `fromJson` reads it. */
  toJSON() {
    const { slots, parents, lastPinSlot } = this;
    return { v: 1, slots, parents: Object.fromEntries(parents), lastPinSlot };
  }

  override toString(): string {
    return `ProfileIndex(${this.parents.size + 1} profile(s))`;
  }
}

function withSlotsFreed(index: ProfileIndex, id: ProfileId): ProfileIndex {
  const freed = index.slotsHeldBy(id);
  return index.copyWith({
    slots: index.slots.map((holder, slot) => (freed.includes(slot) ? null : holder)),
    lastPinSlot: freed.includes(index.lastPinSlot) ? 0 : index.lastPinSlot,
  });
}

function holdsProfile(index: ProfileIndex, slot: number): boolean {
  return typeof index.slots[slot] === 'string';
}

function isConsistent(index: ProfileIndex): boolean {
  const [first, ...decoySlots] = index.slots;
  const active = decoySlots.filter((id) => id !== null);
  return (
    first === ProfileId.real &&
    active.every((id) => index.parents.has(id)) &&
    new Set(active).size === active.length &&
    index.parents.size <= mostDecoys &&
    // One chain from the real profile: no unknown parent, no second child, no circle.
    index.descendantsOf(ProfileId.real).length === index.parents.size &&
    holdsProfile(index, index.lastPinSlot)
  );
}

function isSlotList(json: unknown): json is Array<ProfileId | null> {
  return Array.isArray(json) && json.length === 3 && json.every((id) => id === null || isProfileId(id));
}

function isLink(link: [string, unknown]): link is [ProfileId, ProfileId] {
  return ProfileId.isDecoy(link[0]) && isProfileId(link[1]);
}

function isProfileId(json: unknown): json is ProfileId {
  return typeof json === 'string' && (ProfileId.isReal(json) || ProfileId.isDecoy(json));
}

function ensure(condition: boolean, otherwise: string): void {
  if (!condition) {
    throw new Error(otherwise);
  }
}
