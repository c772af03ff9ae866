import { Value } from '#/toolkit/value';

export class CreateWalletState extends Value<{
  /** "locked": the wallet was created, but opens only with the PIN. */
  readonly status: 'initializing' | 'pin' | 'generating' | 'created' | 'locked' | 'failure';
  readonly errorMessage: string | null;
  /** The app has its PIN: none is chosen, and nothing is offered afterwards. */
  readonly skipBiometric: boolean;
  /** Makes each refusal a state of its own, also when its message is that of the one before. */
  readonly rejections: number;
}> {
  static override readonly oneShotFields = { errorMessage: null };

  static readonly initial = new CreateWalletState({
    status: 'initializing',
    errorMessage: null,
    skipBiometric: false,
    rejections: 0,
  });

  rejected(status: 'pin' | 'failure', errorMessage: string): this {
    return this.copyWith({ status, errorMessage, rejections: this.rejections + 1 });
  }
}
