/**
 * How long hands and eyes take, in milliseconds. Whatever keeps a press from what it wasn't meant for goes by these, so that a
 * page, a sheet and a web page take presses after the same time.
 */
export const pressTimes = {
  /** Nobody sees what has come and aims at it sooner. The second press of a double click comes sooner. */
  reaction: 250,
  /** The same for a hand that shakes or is slow: it needs longer for both. */
  slowReaction: 600,
  /** To see that something else is there now. */
  unread: 500,
  /** From the end of a tap to the next one, of a quick finger that goes on. */
  quick: 400,
  /** Whoever still taps by then has seen that it is something else. */
  seen: 2_000,
  /** A press that takes so long comes from a hand that shakes or is slow, as do some others after it. */
  slowPress: 200,
  /** After this a touch is held: it no longer taps, and may drag. */
  hold: 500,
  /** The slowest hand that only wants to tap lifts its finger sooner. One that lies there for longer, while others tap, rests. */
  slowestTap: 1_600,
  /** Whoever has pressed something goes on sooner. */
  pause: 1_000,
  /** A finger's click follows its release, and goes to what lies there by then. */
  click: 50,
} as const;
