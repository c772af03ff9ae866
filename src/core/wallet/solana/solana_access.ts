import type { Asset } from '../../assets/asset';
import type { SolanaRentMinimum } from './rpc/solana_rent_minimum';
import type { SolanaRpc } from './rpc/solana_rpc';
import type { SolanaDerivedAddresses } from './solana_derived_addresses';
import type { SolanaState } from './state/solana_state';

/** What a wallet's operations work with. */
export interface SolanaAccess {
  readonly isClosed: boolean;
  readonly addresses: SolanaDerivedAddresses;
  readonly rentMinimum: SolanaRentMinimum;
  /** Throws unless the wallet is open. */
  state(): SolanaState;
  /** The wallet's node of this moment. Throws while that can't be asked, or is on another network. */
  rpc(): Promise<SolanaRpc>;
  /** A service that knows more than nodes do; null when there is none at this moment. */
  sideRpc(): SolanaRpc | null;
  /** The tokens that the wallet looks after, by mint. */
  tokens(): ReadonlyMap<string, Asset>;
  /** Writes the state. Rejects when that fails. */
  record(): Promise<void>;
  /** The same for what the chain tells again. Never rejects. */
  save(): Promise<void>;
}
