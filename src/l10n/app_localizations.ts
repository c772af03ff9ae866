/**
 * The messages that take arguments. Whole numbers come as numbers and are written without grouping; amounts,
 * dates, times and durations come as finished text. Messages without arguments stand in one file for each feature,
 * such as `unlock_messages.ts`, so that a screen loads only its own.
 */
export interface AppLocalizations {
  /** For what the browser's own `Intl` formats, such as the time of day. */
  readonly localeName: string;

  addTokenConfirm(symbol: string): string;
  /**
   * Takes the name of the token standard, such as ERC-20, not a whole hint sentence.
   */
  addTokenFieldHint(standard: string): string;
  addTokenMintSubtitle(network: string): string;
  addTokenNotAToken(standard: string): string;
  addTokenSubtitle(network: string): string;

  /**
   * The handle is shown as passed, here and in the other alias messages, so any leading @ has to
   * be part of the argument.
   */
  aliasClaimBody(handle: string): string;
  aliasCopyHandle(handle: string): string;
  aliasDoneBody(handle: string): string;
  aliasDoneTitle(handle: string): string;
  /**
   * Counts the aliases beyond those already shown, not the total.
   */
  aliasMoreTitle(count: number): string;
  aliasPendingTitle(handle: string): string;
  aliasRegisterCta(handle: string): string;
  aliasShareHandle(handle: string): string;

  backupCloudTitle(provider: string): string;
  backupFromProvider(provider: string): string;
  /**
   * The date comes as finished text, formatted by the caller for localeName.
   */
  backupOpenCreated(date: string): string;
  backupToProvider(provider: string): string;
  /**
   * The count only chooses between singular and plural wording; the number itself is not shown.
   */
  backupUnreadableTitle(count: number): string;

  cloudBackupAccountCaption(provider: string): string;
  cloudBackupAddBackBody(provider: string): string;
  /**
   * The current value is a position counted from 1, so a loop index needs 1 added: index 0 of 3
   * wallets is passed as (1, 3).
   */
  cloudBackupBusyCapturing(current: number, total: number): string;
  cloudBackupDisclosureAccount(provider: string): string;
  cloudBackupDisclosureOff(provider: string): string;
  cloudBackupErase(provider: string): string;
  cloudBackupEraseBody(provider: string): string;
  cloudBackupErrorAccountChanged(provider: string): string;
  cloudBackupErrorAuthRevoked(provider: string): string;
  cloudBackupErrorNoAccount(provider: string): string;
  cloudBackupErrorQuota(provider: string): string;
  cloudBackupErrorRemoteDeleted(provider: string): string;
  cloudBackupErrorRestricted(provider: string): string;
  cloudBackupExplainer(provider: string): string;
  /**
   * Gives a phrase that begins with "in", ready to be the argument of cloudBackupStatusRetrying: 3
   * becomes "in 3h", then "Will retry in 3h".
   */
  cloudBackupInHours(hours: number): string;
  cloudBackupInMinutes(minutes: number): string;
  cloudBackupNotConfigured(provider: string): string;
  cloudBackupNoticeDisabled(provider: string): string;
  cloudBackupOfferDoneBody(provider: string): string;
  cloudBackupOfferDoneTitle(provider: string): string;
  cloudBackupOfferTitle(provider: string): string;
  cloudBackupOfferWorking(provider: string): string;
  cloudBackupRemoveWalletBody(provider: string): string;
  cloudBackupRestoreWalletBody(provider: string): string;
  /**
   * Needs a phrase about the past that can follow "Last backed up", such as "5m ago".
   */
  cloudBackupStatusLastBackedUp(when: string): string;
  /**
   * Needs a phrase about the future, the reverse of cloudBackupStatusLastBackedUp. Both take a
   * plain string, so the compiler can't tell a mix-up.
   */
  cloudBackupStatusRetrying(when: string): string;
  cloudBackupStatusWalletsDeferred(count: number): string;
  cloudBackupStatusWalletsNeedAttention(count: number): string;
  cloudBackupStatusWalletsWaiting(count: number): string;
  cloudBackupToggleLabel(provider: string): string;

  cloudRestoreBackedUp(when: string): string;
  /**
   * Zero is a valid count with wording of its own.
   */
  cloudRestoreButton(count: number): string;
  cloudRestoreDecoysTitle(count: number): string;
  cloudRestoreDoneAlreadyHere(count: number): string;
  cloudRestoreDoneEnrolLater(provider: string): string;
  cloudRestoreDoneStoppedBody(count: number): string;
  cloudRestoreDoneTitle(count: number): string;
  cloudRestoreEntry(provider: string): string;
  /**
   * Joins two pieces of a list with the language's word for "and". The result is meant for
   * cloudRestoreExtrasLine, which supplies the rest of the sentence.
   */
  cloudRestoreExtrasJoin(first: string, last: string): string;
  cloudRestoreExtrasLine(extras: string): string;
  cloudRestoreFailedHeading(count: number): string;
  cloudRestoreFoundTitle(count: number): string;
  cloudRestoreNothingFoundBody(provider: string): string;
  cloudRestorePlanning(provider: string): string;
  /**
   * Takes the position of the wallet in progress, counted from 1. cloudRestoreResumeCount differs
   * in taking how many are already finished.
   */
  cloudRestoreProgressWallets(current: number, total: number): string;
  cloudRestoreResumeBanner(provider: string): string;
  cloudRestoreResumeCount(restored: number, total: number): string;
  cloudRestoreResumeNote(count: number): string;
  cloudRestoreUnknownWallets(count: number): string;
  cloudRestoreUnsupportedBody(provider: string): string;

  contactsEmptyForCoin(coin: string): string;

  ddCoinAddressLabel(coin: string): string;

  deleteLastWalletDecoysNote(count: number): string;

  duressBackupIncluded(provider: string): string;
  duressBackupNotOnPhone(count: number): string;
  duressDecoysCta(count: number): string;
  duressDeleteDecoysBody(count: number): string;
  duressDeleteDecoysBodyWithBackup(count: number): string;
  duressDoneBody(count: number): string;
  /**
   * The name of the unlock method opens the sentence here and in duressFaceBody, so pass it
   * capitalised, such as "Fingerprint".
   */
  duressFaceBanner(biometric: string): string;
  duressFaceBody(biometric: string): string;
  duressFaceKeep(biometric: string): string;
  duressFaceTitle(biometric: string): string;
  duressFaceTurnOff(biometric: string): string;
  duressHowFaceBody(biometric: string): string;
  duressStatusOffBody(count: number): string;
  duressTipCloudBackupBody(provider: string): string;
  duressTurnOffBody(count: number): string;

  /**
   * The amount must bring its own unit, because the message adds none: "0.00000546 BTC", not the
   * bare number.
   */
  failureBelowDust(amount: string): string;
  failureBelowDustFiat(amount: string, fiat: string): string;
  failureNativeFeeShortfall(ticker: string): string;
  /**
   * Although a ticker is passed too, the amount still needs its own unit, since it ends a separate
   * sentence: "You need 0.002 ETH."
   */
  failureNativeFeeShortfallAmount(amount: string, ticker: string): string;
  failureRentFirstPayment(amount: string): string;
  failureRentLeavesTooLittle(amount: string): string;
  failureStakeBelowMinimum(amount: string): string;
  failureStakeKeepForFees(amount: string): string;

  historyDaysAgo(days: number): string;
  historyHoursAgo(hours: number): string;
  historyMinutesAgo(minutes: number): string;
  /**
   * The confirmations reached come first and the number needed second. Both are numbers, so
   * swapping them compiles and shows "10/3" for "3/10".
   */
  historyStatusPending(confirmations: number, required: number): string;
  historySwapPair(from: string, to: string): string;

  lockedAmountsLocked(amount: string): string;
  lockedConfirmations(confirmations: number, required: number): string;
  lockedMoreAssets(count: number): string;
  lockedUnlocksInMin(minutes: number): string;

  migrationCardBody(count: number): string;
  /**
   * Takes a value on the 0 to 100 scale. A fraction such as 0.4 would be shown as "0.4%" and not
   * as 40%.
   */
  migrationCardProgress(percent: number): string;

  nodePickerCustomRemoved(node: string): string;
  nodePickerLatencyMs(milliseconds: number): string;
  nodeSwitchFailed(node: string): string;
  nodeSwitched(node: string): string;

  /**
   * The argument completes "Showing balances from", which the results of offlineWhenDate and
   * offlineWhenYesterday both do.
   */
  offlineBannerFrom(when: string): string;
  offlineWhenDate(date: string, time: string): string;
  offlineWhenYesterday(time: string): string;

  pinTryAgainIn(seconds: number): string;

  /**
   * Adds "In" itself, so the argument must not start with it. privatePayEtaHours and
   * privatePayEtaMinutes return phrases of the right shape.
   */
  privatePayArrivesIn(eta: string): string;
  privatePayAvailable(amount: string): string;
  privatePayEtaHours(hours: number): string;
  privatePayEtaMinutes(minutes: number): string;
  privatePayMaximum(amount: string): string;
  privatePayMinimum(amount: string): string;
  /**
   * Both amounts come without a unit; the sentence names it once, after the first amount.
   */
  privatePayNeedTdusd(needed: string, available: string): string;
  privatePayNetworkStandard(network: string, standard: string): string;
  privatePayNote(amount: string, network: string): string;
  privatePayOnlyAvailable(amount: string): string;
  privatePayRefusalAddressTitle(network: string): string;
  privatePayRefusalTokenTitle(token: string): string;
  privatePayRefusalWrongNetwork(network: string): string;
  privatePayRefusalWrongNetworkBodyToken(token: string): string;
  /**
   * The token comes before the network. Two strings in the wrong order compile and yield a
   * sentence that names the network as the token.
   */
  privatePayRefusalWrongNetworkToken(token: string, network: string): string;
  privatePayStageConverted(token: string): string;
  privatePayStageDelivered(network: string): string;

  receiveAccountInactiveNote(ticker: string): string;
  receiveNetworkChip(network: string): string;
  /**
   * The amount comes without its ticker, which is a separate argument; passing "5 SOL" with SOL
   * would show the ticker twice.
   */
  receiveRequestScanCaption(amount: string, ticker: string): string;
  receiveSolanaFirstDepositNote(amount: string): string;

  recoveryStatusElapsed(duration: string): string;
  /**
   * The message already says "Roughly", so pass a plain duration without "about".
   */
  recoveryStatusRoughEta(duration: string): string;

  saplingParamsBodyPay(size: string): string;
  saplingParamsBodySpend(size: string): string;

  sendAddressErrorInvalid(network: string): string;
  sendArrivalHours(hours: number): string;
  sendArrivesHours(hours: number): string;
  sendArrivesMinutes(minutes: number): string;
  sendAvailable(amount: string): string;
  sendFeeNeedNative(ticker: string): string;
  sendFeeNote(amount: string, ticker: string): string;
  /**
   * A string rather than a number, so the caller decides how many decimals a fractional rate such
   * as 1.25 keeps.
   */
  sendFeeRateGwei(rate: string): string;
  sendFeeRateSatPerVb(rate: string): string;
  sendFeeUpTo(amount: string): string;
  sendLocked(amount: string, ticker: string): string;
  /**
   * Both values must be counted in the same unit, be it characters or bytes, or the counter
   * reaches its maximum at a different moment than the real limit.
   */
  sendMemoCounter(length: number, maximum: number): string;
  sendNetworkBadge(ticker: string, network: string): string;
  sendReviewAccountSetupCaption(token: string): string;
  sendReviewTotalPlus(amount: string): string;
  /**
   * The argument is the bound, not the actual value: for a fee worth a third of a cent pass
   * "$0.01", which gives "< $0.01".
   */
  sendReviewUnderCent(amount: string): string;
  sendScanWrongNetwork(coin: string): string;
  sendSettlesIn(minutes: number): string;
  sendShareSubject(coin: string): string;
  sendTxSplitNote(count: number): string;
  sendViewOnExplorer(explorer: string): string;

  settingsAppVersion(version: string, build: string): string;

  shieldCardBody(amount: string): string;
  shieldConfirmTitle(amount: string): string;
  shieldSubmitted(amount: string): string;

  stakingAboutDays(days: number): string;
  stakingAboutHours(hours: number): string;
  stakingAboutMinutes(minutes: number): string;
  stakingAmountMinimum(amount: string): string;
  stakingCardEmpty(ticker: string): string;
  stakingCardStaked(amount: string): string;
  stakingCommission(percent: string): string;
  /**
   * The duration follows "in", so a result of stakingAboutDays, stakingAboutHours or
   * stakingAboutMinutes fits. Use stakingDoneBodySoon when no duration can be given.
   */
  stakingDoneBody(amount: string, validator: string, duration: string): string;
  stakingDoneBodySoon(amount: string, validator: string): string;
  stakingEmptyBody(ticker: string): string;
  stakingLastReward(amount: string): string;
  stakingReadyIn(duration: string): string;
  stakingStakeCta(ticker: string): string;
  stakingStartsIn(duration: string): string;
  stakingUnstakeBody(amount: string, duration: string): string;
  stakingUnstakeBodySoon(amount: string): string;
  stakingWithdrawBody(amount: string): string;

  syncDetailsApproximateProgress(percent: number): string;
  /**
   * Block counts come as strings so that the caller can group their digits, such as 2,500,000; a
   * number would be written as 2500000.
   */
  syncDetailsBlocksValue(current: string, total: string): string;
  syncDetailsDownloadKbValue(speed: string): string;
  syncDetailsDownloadMbValue(speed: string): string;
  syncDetailsSpeedValue(speed: string): string;
  /**
   * The minutes are what remains after the whole hours, from 0 to 59: 95 minutes is passed as (1,
   * 35).
   */
  syncEtaHoursMinutes(hours: number, minutes: number): string;
  syncEtaMinutes(minutes: number): string;
  syncScanningApproximatePercent(percent: number): string;
  /**
   * The text stands in brackets, which suits the results of syncEtaMinutes and
   * syncEtaHoursMinutes.
   */
  syncScanningEta(eta: string): string;
  syncScanningPercent(percent: number): string;
  syncScanningPercentEta(percent: number, eta: string): string;
  syncSyncingEta(eta: string): string;
  syncSyncingPercent(percent: number): string;
  syncSyncingPercentEta(percent: number, eta: string): string;

  walletReceivedApprox(fiat: string): string;
  walletReceivedCount(confirmations: number, required: number): string;
  walletReceivedPendingBody(when: string): string;
  walletReceivedSettledBody(confirmations: number): string;
  /**
   * Takes the confirmations still to come, not those reached. With 4 reached of 10 needed, pass 6.
   */
  walletReceivedSpendableNowBody(remaining: number, eta: string): string;
  /**
   * Both counts are followed by their own time phrase, in the order spendable, then final. The
   * phrases should start with "in", as walletReceivedWaitMinutes and walletReceivedWaitHours
   * return them.
   */
  walletReceivedSpendableSoonBody(
    spendableAfter: number,
    spendableEta: string,
    finalAfter: number,
    finalEta: string,
  ): string;
  walletReceivedWaitHours(hours: number): string;
  walletReceivedWaitMinutes(minutes: number): string;
  walletShowMoreAssets(count: number): string;
  walletSyncingConnected(network: string): string;

  xBrowserConnectBody(site: string): string;
  xBrowserEthConnectBody(site: string): string;
  xBrowserEthSignBody(site: string): string;
  xBrowserEthSignDomainMismatch(domain: string, site: string): string;
  xBrowserEthSignInBody(site: string): string;
  xBrowserEthSignTypedBody(site: string): string;
  xBrowserEthTxDataBytes(count: number): string;
  /**
   * Comes as a string because token amounts in base units can pass 2 to the 53rd, above which a
   * JavaScript number no longer holds every integer exactly.
   */
  xBrowserEthTxRawUnits(units: string): string;
  /**
   * The spender comes first and the token second; swapped, the warning would name the token as the
   * party that can move funds.
   */
  xBrowserEthTxUnlimitedWarning(spender: string, token: string): string;
  xBrowserEthWatchBody(site: string): string;
  xBrowserRemoveConfirmBody(name: string): string;
  xBrowserRemoved(name: string): string;
  xBrowserResumeTabs(count: number): string;
  xBrowserSitesDisconnected(site: string): string;
  xBrowserSolanaConnectBody(site: string): string;
  xBrowserSolanaRefusedBody(site: string): string;
  xBrowserSolanaSignBody(site: string): string;
  xBrowserSolanaSignInBody(site: string): string;
  xBrowserSolanaTxTitle(count: number): string;
  xBrowserSpendBody(site: string): string;
  xBrowserSpendSignBody(site: string): string;
  xBrowserSpendSignInBody(site: string): string;
  xBrowserTronConnectBody(site: string): string;
  xBrowserTronSignBody(site: string): string;
  xBrowserTronTxActivationNote(amount: string): string;
  xBrowserTronTxExpiresSeconds(seconds: number): string;
  /**
   * The identifier is text to be shown as it is, not a quantity to format.
   */
  xBrowserTronTxTrc10Token(tokenId: string): string;

  xRampAboveMax(amount: string): string;
  xRampBelowMin(amount: string): string;
  /**
   * Both limits need their currency in the text, since the message adds none.
   */
  xRampBuyLimits(minimum: string, maximum: string): string;
  xRampBuyNote(ticker: string): string;
  xRampBuyPlaced(ticker: string): string;
  xRampDepositBanner(ticker: string): string;
  xRampDepositSubtitle(ticker: string): string;
  xRampFeeShortfall(ticker: string): string;
  xRampOrderBuy(ticker: string): string;
  xRampOrderSell(ticker: string): string;
  xRampRequote(amount: string): string;
  xRampRequoteBanner(ticker: string): string;
  xRampRequoteUntil(amount: string, until: string): string;
  xRampSellNote(ticker: string): string;

  xSwapBalance(amount: string): string;
  /**
   * The percent comes without its sign, which the message adds. xSwapDepositFeeHigh and
   * xSwapDepositFeeLineHigh work the other way round.
   */
  xSwapBridgeBelowMarket(received: string, marketValue: string, percent: string): string;
  xSwapBridgeFeeIncluded(fee: string): string;
  xSwapCtaAddAddress(ticker: string): string;
  xSwapCtaAddFee(ticker: string): string;
  xSwapCtaNotEnough(ticker: string): string;
  xSwapDepositAmountChanged(asked: string, reviewed: string): string;
  xSwapDepositFeeAbout(fee: string): string;
  /**
   * The percent must include its sign, such as "12%", because the message adds none.
   */
  xSwapDepositFeeHigh(percent: string): string;
  xSwapDepositFeeLine(fee: string): string;
  xSwapDepositFeeLineHigh(fee: string, fiat: string, percent: string): string;
  xSwapDepositFeeLineUsd(fee: string, fiat: string): string;
  xSwapDepositNetworkOnly(network: string): string;
  xSwapDepositSendAmount(amount: string): string;
  xSwapDepositSendTo(amount: string, network: string): string;
  xSwapDestinationHintTicker(ticker: string): string;
  xSwapInvalidAddress(ticker: string): string;
  xSwapMaxHint(amount: string, ticker: string): string;
  xSwapMinHint(amount: string, ticker: string): string;
  xSwapNoAssetsFor(query: string): string;
  xSwapNoWalletsForCoin(coin: string): string;
  xSwapPayoutMemoUnsupported(provider: string, ticker: string): string;
  xSwapQuotes(count: number): string;
  /**
   * The rate stands between the two tickers, both here and in the result, and says how much of the
   * second coin one unit of the first is worth.
   */
  xSwapRateLine(fromTicker: string, rate: string, toTicker: string): string;
  xSwapRefundRequiredBy(provider: string, ticker: string): string;
  xSwapReviewPairSemantics(from: string, to: string): string;
  xSwapRowBridgeFee(fee: string): string;
  xSwapStageConfirmingBody(network: string): string;
  xSwapStageExchangingBody(from: string, to: string): string;
  xSwapStageSendingBody(ticker: string, network: string): string;
  xSwapSummaryArrivalValue(minutes: number): string;
  xSwapSwitchToCoin(ticker: string): string;
  xSwapTransparentZecOnly(provider: string): string;
}
