import type { Cancel } from '../cancel';
import { startTimer } from '../timers';
import { controls, isCover, isSameControl, largestMove } from './missed_clicks';
import styles from './press_cover.module.css';
import { pressTimes } from './press_times';

/** So many presses before one may come from the same hand. */
const fromOneHand = 4;
/** Who types on evenly comes so much sooner at times, and a step needs some time to show. */
const paceMs = 100;

interface Place {
  readonly x: number;
  readonly y: number;
}

interface Press extends Place {
  readonly at: number;
  readonly sign: string | null;
  /** What has come to lie there can't be pressed for a moment. */
  isCovered: boolean;
  /** It has done what only a long one does, and says nothing about the hand. */
  isHold: boolean;
}

/** What a second tap would turn back. */
export const flips = '[role="switch"], [aria-expanded], [data-flips], label:has([type="checkbox"])';

let lastPress: Press | null = null;
/** Of the last press; null once it has ended. */
let pointer: number | null = null;
/**
 * Of presses that were meant for what isn't there any more, or began above a control that took none yet. They count for
 * nothing, however late they end.
 */
const earlyPointers = new Set<number>();
/** How long the last presses took. */
let lasted: readonly number[] = [];
/** How long the hand took from one place to the next. A second tap of the same one may not be meant, and says nothing. */
let paused: readonly number[] = [];
let lastUse = Number.NEGATIVE_INFINITY;

export function followPresses(): Cancel {
  const ending = new AbortController();
  const options = { capture: true, signal: ending.signal };
  const release = ({ pointerId, timeStamp }: PointerEvent) => {
    pointer = pointerId === pointer ? null : pointer;
    lastUse = timeStamp;
  };
  const noteSpeed = (event: PointerEvent) => {
    const { target } = event;
    // A thumb rests beside the controls while somebody reads, and says nothing about the hand.
    const isTap = target instanceof Element && target.closest(controls) !== null;
    if (isTap && lastPress && !lastPress.isHold && isWhere(lastPress, event)) {
      lasted = [event.timeStamp - lastPress.at, ...lasted].slice(0, fromOneHand);
    }
  };
  window.addEventListener(
    'pointerdown',
    ({ button, clientX: x, clientY: y, pointerId, target, timeStamp: at }) => {
      if (!lastPress || !isNear(lastPress, { x, y })) {
        paused = [at - lastUse, ...paused].slice(0, fromOneHand);
      }
      lastPress = { at, x, y, sign: signOf(target), isCovered: false, isHold: false };
      // Where another button opens the browser's menu, nobody hears of its release.
      pointer = button === 0 ? pointerId : null;
      earlyPointers.delete(pointerId); // A mouse keeps its number.
      if (isCover(target) || isTooEarly(lastPress, target)) {
        earlyPointers.add(pointerId);
      }
    },
    options,
  );
  window.addEventListener('pointerup', release, options);
  window.addEventListener('pointerup', noteSpeed, options);
  window.addEventListener('pointercancel', release, options);
  window.addEventListener(
    'click',
    (event) => {
      const { detail, pointerId, target } = event;
      const isByPointer = detail > 0;
      if (isByPointer && earlyPointers.has(pointerId)) {
        event.preventDefault();
        event.stopPropagation();
      } else if (lastPress && isByPointer && target instanceof Element && isWhere(lastPress, event)) {
        const control = target.closest(controls);
        if (target.closest(flips)) {
          cover(lastPress);
        } else if (control) {
          coverStandIn(lastPress, control, ending.signal);
        }
      }
    },
    options,
  );
  // The on-screen keyboard moves what lies above it, and a second tap would hit something else.
  window.visualViewport?.addEventListener(
    'resize',
    () => {
      if (!lastPress?.isCovered && pointer === null) {
        coverLastPress()();
      }
    },
    options,
  );
  // A key that is held down would press it again and again, and then what has taken its place, be it a page of strangers.
  let heldIn: EventTarget | null = null;
  window.addEventListener(
    'keydown',
    (event) => {
      const { key, repeat, target } = event;
      lastUse = event.timeStamp;
      heldIn = repeat ? heldIn : target;
      const isOver = target !== heldIn || (target instanceof Element && target.closest('a, button, input'));
      if (repeat && key === 'Enter' && isOver) {
        event.preventDefault();
        event.stopPropagation();
      }
    },
    options,
  );
  return () => ending.abort();
}

/**
 * To be called in the moment in which a page, a step of it or an overlay comes or is in sight again. What lies under the finger
 * now can be pressed a moment later, and all the rest at once. So can what has the same sign as before, because two taps on
 * "Back" close two pages, unless the hand is one that taps twice without wanting to. The function that this gives looks whether
 * it is the same: a look in the middle of a change would lay out the half of it, and the browser would say that the page jumps.
 */
export function coverLastPress(): () => void {
  const press = lastPress;
  const held = pointer;
  if (!press) {
    return () => {};
  }
  if (press.sign !== null && (!hasLasted() || isDigit(press.sign))) {
    return () => {
      if (press.sign !== signOf(elementAt(press) ?? null)) {
        keepOff(press, held);
      }
    };
  }
  keepOff(press, held);
  return () => {};
}

/**
 * For a step that begins a new PIN. The second tap of a slow hand would be its first digit, also where the same key was pressed
 * before. Each digit would come one place later then, in the repetition too, and nobody would know the PIN. The same holds for a
 * digit that is lost, so whoever types on as fast as before is heard.
 * @param isRefused The one before was refused, which people read first
 */
export function coverNewPin(isRefused = false): void {
  if (lastPress && hasLasted()) {
    const longest = pressTimes.slowReaction + pressTimes.unread - pressTimes.reaction;
    const next = lastUse + Math.min(...paused) - paceMs - performance.now();
    keepOff(lastPress, pointer, isRefused ? longest : Math.min(longest, next));
  }
}

/** @param held The pointer of a press that hasn't ended. It counts for nothing, either. */
function keepOff(press: Press, held: number | null, time?: number): void {
  cover(press, time);
  if (held !== null) {
    earlyPointers.add(held);
  }
}

const isNear = (one: Place, other: Place) => Math.hypot(one.x - other.x, one.y - other.y) <= largestMove;

/** A busy phone tells of the next press, which mostly lies elsewhere, before the click of the one before. */
const isWhere = (press: Press, { clientX: x, clientY: y }: PointerEvent) => isNear(press, { x, y });

/** Whether one of the last presses took so long. Whoever taps slowly may mean nothing by a long press, either. */
export const hasLasted = (time: number = pressTimes.slowPress) => lasted.some((ms) => ms >= time);

/** From when on a press that begins now is no tap. */
export const holdTime = () => (hasLasted(pressTimes.hold) ? pressTimes.slowestTap : pressTimes.hold);

/** For what a control does because it is held. */
export function noteHold(): void {
  if (lastPress) {
    lastPress.isHold = true;
  }
}

/** Whether somebody is at it right now, and would press what opens by itself. */
export const isInUse = () => pointer !== null || performance.now() - lastUse < pressTimes.pause;

/** For what has opened by itself: what is pressed now was meant for something else, wherever it lies. */
export function coverScreen(): void {
  cover(null);
}

/** @param press Null for the whole screen. */
function cover(press: Press | null, time?: number): void {
  const view = document.createElement('div');
  view.className = styles.cover ?? '';
  view.dataset.covers = press ? 'press' : 'screen';
  if (press) {
    press.isCovered = true;
    view.style.translate = `${press.x}px ${press.y}px`;
  }
  // It takes no focus away: who has tapped a field twice wants to type there.
  view.addEventListener('mousedown', (event) => event.preventDefault());
  document.body.append(view);
  const uncover = () => view.remove();
  const stay = (delay = time): Cancel => {
    let cancel = startPatientTimer(
      delay ?? (press ? reactionOf() : pressTimes.slowReaction),
      () => {
        // What a second tap types is seen by nobody where a PIN is chosen, and would be part of it.
        if (press && !isDigit(press.sign) && !hasLasted() && wouldType(press)) {
          cancel = startPatientTimer(pressTimes.unread - pressTimes.reaction, uncover, press);
        } else {
          uncover();
        }
      },
      press,
    );
    return () => cancel();
  };
  // A slow phone needs long to show what it lies on.
  afterFrame(() => {
    let cancel = stay();
    let hasStayed = false;
    // The third tap of one that was meant comes as late as the second. A quick hand only tries again what did nothing. But
    // where a PIN is chosen, taps that go on would begin it, and nobody would know it.
    const stayOn = () => {
      const wouldBegin = press !== null && !isDigit(press.sign) && wouldType(press);
      if (wouldBegin || (!hasStayed && lasted.every((ms) => ms >= pressTimes.slowPress))) {
        cancel();
        cancel = stay(wouldBegin ? reactionOf() : time);
        hasStayed = true;
      }
    };
    view.addEventListener('pointerup', stayOn);
  });
}

/**
 * Like `startTimer`, but waits until nobody presses anything. For what goes or changes by itself: a slow press may end much later
 * than it began.
 * @param place Where this matters; left out: everywhere. Who types on quickly beside it would wait for ever.
 */
export function startPatientTimer(delay: number, action: () => void, place: Press | null = null): Cancel {
  let cancel: Cancel;
  const wait = (time: number, wasPressed: boolean) => {
    cancel = startTimer(time, () => {
      const isPressed = pointer !== null && lastPress !== null && isPressing(lastPress, place);
      if (isPressed || wasPressed) {
        wait(pressTimes.click, isPressed);
      } else {
        action();
      }
    });
  };
  wait(delay, false);
  return () => cancel();
}

/** A finger that lies there for longer only rests. */
function isPressing(press: Press, place: Press | null): boolean {
  return (!place || isNear(press, place)) && performance.now() - press.at < pressTimes.slowestTap;
}

/**
 * What is pressed may go, or do something else from then on: "Stop" becomes "Reload", and below "Undo" lies a list. A page that
 * comes has its own cover, which isn't to last longer because the page glides: a digit would be lost that was aimed at.
 */
function coverStandIn(press: Press, control: Element, ending: AbortSignal): void {
  const sign = signOf(control);
  const end = performance.now() + reactionOf();
  const look = () => {
    if (ending.aborted || press.isCovered) {
      return;
    }
    const now = elementAt(press)?.closest(controls) ?? null;
    // The "Back" of one step can give way to that of the step before.
    const isLike = sign === null ? isSameControl(control, now) : !hasLasted() || isDigit(sign);
    const isSame = signOf(now) === sign && (now === control || isLike);
    // Where nothing lies now, a hand that shakes can hit what lies beside it.
    if (!isSame && (now || hasLasted())) {
      cover(press);
    } else if (performance.now() < end) {
      afterFrame(look);
    }
  };
  afterFrame(look);
}

/** When all is laid out, and can be seen. */
const afterFrame = (action: () => void) => requestAnimationFrame(() => startTimer(0, action));

/** Whether a control lies there that can't be pressed for a moment, because nobody has read it yet. */
function isTooEarly(press: Press, target: EventTarget | null): boolean {
  const controls = target instanceof Element ? [...target.querySelectorAll('button, a')] : [];
  return controls.some(
    (control) => isUnder(press, control) && getComputedStyle(control).pointerEvents === 'none',
  );
}

/** Whether the key of a digit lies there. */
const wouldType = (press: Press) =>
  [...document.querySelectorAll('button')].some(
    (key) => isDigit(signOf(key)) && !key.closest('[inert]') && isUnder(press, key),
  );

function isUnder({ x, y }: Press, control: Element): boolean {
  const { left, right, top, bottom } = control.getBoundingClientRect();
  return left < x && x < right && top < y && y < bottom;
}

const reactionOf = () => (hasLasted() ? pressTimes.slowReaction : pressTimes.reaction);
const elementAt = ({ x, y }: Press) => document.elementsFromPoint(x, y).find((element) => !isCover(element));
/** Every hand types the same one twice. */
const isDigit = (sign: string | null) => sign !== null && /^\d$/.test(sign);

/** What a button without words is called, or the digit on a key. */
function signOf(target: EventTarget | null): string | null {
  const button = target instanceof Element ? target.closest('button') : null;
  const text = button?.textContent ?? null;
  return button?.ariaLabel ?? (isDigit(text) ? text : null);
}
