import type { WalletRecord } from '#/core/registry/wallet_record';
import type { DuressSetupMode } from '../setup/duress_setup_state';

/** What the duress page can be asked for. What destroys something asks the person first. */
export interface DuressActions {
  back(): void;
  openSetup(mode: DuressSetupMode): void;
  turnOffBiometrics(): void;
  openDecoy(decoy: WalletRecord): void;
  addDecoy(): void;
  switchBackup(isOn: boolean): void;
  restoreFromBackup(): void;
  showHowTo(): void;
  turnOff(): void;
  deleteDecoys(): void;
}
