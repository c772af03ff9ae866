/**
 * How long hands and eyes take, in milliseconds. Whatever keeps a press from what it wasn't meant for goes by these, so that a
 * page, a sheet and a web page take presses after the same time.
 */
export const pressTimes = {
  /** Nobody sees what has come and aims at it sooner. The second press of a double click comes sooner. */
  reaction: 250,
  /** To see what is there now, and to press that: also a hand that shakes or is slow needs no longer for either. */
  unread: 500,
  /** Between the taps of a finger that just goes on. Less than `unread`, or the first tap after that could be one of them. */
  quick: 400,
  /** Whoever still taps by then has seen that it is something else. */
  seen: 2_000,
  /** A press that takes so long comes from a hand that shakes or is slow, as do some others after it. */
  slowPress: 200,
  /** After this a touch is held: it no longer taps, and may drag. */
  hold: 500,
  /** Who wants the menu of what they hold does so for longer than the slowest hand that only wants to tap it. */
  slowestTap: 1_000,
  /** A finger that lies there for longer, while others tap, only rests. */
  rest: 1_000,
  /** Whoever has pressed something goes on sooner. */
  pause: 1_000,
  /** A finger's click follows its release, and goes to what lies there by then. */
  click: 50,
} as const;
