import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import { Value } from '#/toolkit/value';

export const pinLength = 6;
export const rejectionMs = 500;

/** "submitted": all digits are there, and nothing can be typed until they are judged. */
type PinEntryPhase = 'typing' | 'submitted' | 'rejected';

export class PinEntryState extends Value<{ digits: string; phase: PinEntryPhase }> {
  static override readonly secretFields = ['digits'];
  static readonly empty = new PinEntryState({ digits: '', phase: 'typing' });
}

/** The digits of a PIN while a person types them. */
export class PinEntry extends Cubit<PinEntryState> {
  #cancelClearing: Cancel = () => {};

  constructor() {
    super(PinEntryState.empty);
  }

  override close(): void {
    this.#cancelClearing();
    super.close();
  }

  /** Gives the whole PIN with its last digit, once. */
  type(digit: string): string | null {
    if (this.state.phase !== 'typing') {
      return null;
    }
    const digits = this.state.digits + digit;
    const isComplete = digits.length === pinLength;
    this.emit(new PinEntryState({ digits, phase: isComplete ? 'submitted' : 'typing' }));
    return isComplete ? digits : null;
  }

  erase(): void {
    if (this.state.phase === 'typing') {
      this.emit(this.state.copyWith({ digits: this.state.digits.slice(0, -1) }));
    }
  }

  /** Shows the refusal for a moment, then begins anew. Does nothing unless a PIN waits to be judged. */
  reject(): void {
    if (this.state.phase === 'submitted') {
      this.emit(this.state.copyWith({ phase: 'rejected' }));
      // Whoever has hit a digit twice still types the last one of that PIN. It is none of the next.
      this.#cancelClearing = startTimer(rejectionMs, () => this.emit(PinEntryState.empty));
    }
  }
}
