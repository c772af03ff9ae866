import { BuiltTransaction } from '../../built_transaction';
import { SendTerms } from '../../send_terms';
import type { StagedSolanaSend } from './staged_solana_send';

let stagedCount = 0;

/** A payment that is signed only when it is sent: the network takes a signature for about a minute. */
export class SolanaPendingTransaction extends BuiltTransaction {
  readonly id: string;
  readonly amount: bigint;
  readonly fee: bigint;
  override readonly sendTerms: SendTerms;
  protected readonly send: () => Promise<string>;

  constructor(staged: StagedSolanaSend, send: (staged: StagedSolanaSend) => Promise<string>) {
    super();
    const { amount, fee, plan, recipientGets, setup } = staged;
    const { kind } = plan.payment;
    this.id = `sol-${kind === 'sol' || kind === 'token' ? '' : `${kind}-`}${stagedCount++}`;
    this.amount = amount;
    this.fee = fee;
    this.sendTerms = new SendTerms({
      accountSetup: setup > 0n ? setup : null,
      memo: plan.memo,
      recipientGets,
    });
    this.send = () => send(staged);
  }
}
