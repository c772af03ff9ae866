import { PhaseTimer } from '../../utils/phase_timer';

/** Times the steps of one wallet's creation: "close=3 pick=0 generate=812 total=815ms". */
export class CreateLaps {
  readonly #timer = new PhaseTimer();
  readonly #laps: string[] = [];

  lap(name: string): void {
    this.#laps.push(`${name}=${this.#timer.lap(name)}`);
  }

  toString(): string {
    return `${this.#laps.join(' ')} total=${this.#timer.totalMs}ms`;
  }
}
