/** What the steps of the setup can ask for. */
export interface DuressSetupActions {
  start(): void;
  /** One step, or out of the setup. */
  back(): void;
  submitCurrentPin(pin: string): void;
  submitPin(pin: string): void;
  submitConfirm(pin: string): void;
  toggleWallet(id: string): void;
  confirmDecoys(): void;
  chooseBiometrics(choice: { readonly turnOff: boolean }): void;
  /** The person has read how it went. */
  finish(): void;
}
