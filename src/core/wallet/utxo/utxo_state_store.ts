import type { UtxoState } from './utxo_state';

/** Where a wallet's state lies between two openings. */
export interface UtxoStateStore {
  /** Null when there is none that can be read. Never rejects. */
  read(): Promise<UtxoState | null>;
  write(state: UtxoState): Promise<void>;
  close(): Promise<void>;
}
