import type { Asset } from '#/core/assets/asset';
import type { PaymentRequest } from '#/core/payment_links/payment_request';
import type { SyncStatus } from '#/core/wallet/sync_status';
import { Value } from '#/toolkit/value';
import type { FeeSpeed, SendDenomination } from './send_fields';

/** Reads what can be sent: once at the beginning, and for "Try again" after a failure. */
export class SendStarted extends Value {}

export class SendAssetSelected extends Value<{ asset: Asset }> {}

export class SendAmountChanged extends Value<{ amount: string }> {}

export class SendMaxRequested extends Value {}

export class SendDenominationChanged extends Value<{ denomination: SendDenomination }> {}

export class SendFeeSpeedChanged extends Value<{ speed: FeeSpeed }> {}

/** The recipient, as typed: an address, or an alias after "@". */
export class SendDestinationChanged extends Value<{ destination: string }> {}

/** The recipient's field was left, or the network is back: time to look an alias up that couldn't be. */
export class SendAliasRetried extends Value {}

/** What a code, a link or another screen asks for. A `ScanResult` is one, and so is a `PendingTarget`. */
export type ScannedRequest = Pick<
  PaymentRequest,
  | 'address'
  | 'amount'
  | 'atomicAmount'
  | 'assetId'
  | 'assetTicker'
  | 'coin'
  | 'chainId'
  | 'memo'
  | 'references'
>;

export class SendPaymentRequestScanned extends Value<{ request: ScannedRequest }> {}

/** `requestNotice` was shown and goes. */
export class SendRequestNoticeShown extends Value {}

export class SendNoteChanged extends Value<{ note: string }> {}

/** Whether the recipient gets the note too. */
export class SendNoteShareChanged extends Value<{ isShared: boolean }> {}

export class SendMemoChanged extends Value<{ memo: string }> {}

export class SendReviewRequested extends Value {}

/** Back from the review to the form. */
export class SendEditRequested extends Value {}

export class SendIncludeTransparentChanged extends Value<{ isIncluded: boolean }> {}

/** "Confirm & send" */
export class SendConfirmed extends Value {}

export class SendPrerequisiteAccepted extends Value {}

/** "Not now", and every other way to close its sheet. */
export class SendPrerequisiteDeclined extends Value {}

/** "Send another" */
export class SendReset extends Value {}

export class SendSyncStatusChanged extends Value<{ status: SyncStatus }> {}

export type SendEvent =
  | SendStarted
  | SendAssetSelected
  | SendAmountChanged
  | SendMaxRequested
  | SendDenominationChanged
  | SendFeeSpeedChanged
  | SendDestinationChanged
  | SendAliasRetried
  | SendPaymentRequestScanned
  | SendRequestNoticeShown
  | SendNoteChanged
  | SendNoteShareChanged
  | SendMemoChanged
  | SendReviewRequested
  | SendEditRequested
  | SendIncludeTransparentChanged
  | SendConfirmed
  | SendPrerequisiteAccepted
  | SendPrerequisiteDeclined
  | SendReset
  | SendSyncStatusChanged;
