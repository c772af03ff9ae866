/*
 * Builds the English text of the messages that take arguments, for code that works through
 * AppLocalizations. Each message is a readonly property holding an arrow function that reads only
 * its arguments, so it can be passed on by itself without losing `this`. Arguments go into the
 * templates unchanged, and plural picks the form where grammar depends on a count. The implements
 * clause makes the compiler require the interface's members, but it does not compare argument
 * names, so strings taken in another order go unnoticed. Some results are fragments that fit into
 * another message.
 */
import type { AppLocalizations } from './app_localizations';
import { plural } from './plural';

/**
 * An instance keeps nothing that changes between calls, so one can serve the whole app. A new
 * message also needs its signature in AppLocalizations; with a property here alone, code typed
 * against the interface can't call it.
 */
export class AppLocalizationsEn implements AppLocalizations {
  /**
   * A language tag in the form the Intl constructors accept. Without a region, Intl applies US
   * habits to English, so a numeric date puts the month before the day.
   */
  readonly localeName = 'en';

  readonly addTokenConfirm = (symbol: string) => `Add ${symbol}`;
  readonly addTokenFieldHint = (standard: string) => `Contract address (${standard})`;
  readonly addTokenMintSubtitle = (network: string) =>
    `Paste the token's mint address. Its name, symbol and decimals are read from the ${network} network itself.`;
  /**
   * For a contract that exists but does not behave as a token. An address with no contract and an
   * unreachable network have fixed messages in AddTokenMessages.
   */
  readonly addTokenNotAToken = (standard: string) =>
    `This contract doesn't answer like a standard ${standard} token, so it can't be added.`;
  readonly addTokenSubtitle = (network: string) =>
    `Paste the token's contract address. Its name, symbol and decimals are read from the ${network} network itself.`;

  readonly aliasClaimBody = (handle: string) =>
    `Pick a short, memorable name. People can pay ${handle} instead of typing your address.`;
  readonly aliasCopyHandle = (handle: string) => `Copy ${handle}`;
  readonly aliasDoneBody = (handle: string) =>
    `Share ${handle} and people can pay you without ever seeing your address.`;
  readonly aliasDoneTitle = (handle: string) => `${handle} is yours!`;
  /**
   * A count of 1 gives "1 more alias" and 2 gives "2 more aliases". Both strings are built before
   * plural chooses, which is harmless because building them has no side effects.
   */
  readonly aliasMoreTitle = (count: number) =>
    plural(count, { one: '1 more alias', other: `${count} more aliases` });
  readonly aliasPendingTitle = (handle: string) => `Registering ${handle}`;
  readonly aliasRegisterCta = (handle: string) => `Register ${handle}`;
  readonly aliasShareHandle = (handle: string) => `Share ${handle}`;

  readonly backupCloudTitle = (provider: string) => `${provider} Backup`;
  /**
   * Starts in lower case because it continues a phrase instead of opening one; backupToProvider is
   * its counterpart for the other direction.
   */
  readonly backupFromProvider = (provider: string) => `from ${provider}`;
  readonly backupOpenCreated = (date: string) => `Created ${date}`;
  readonly backupToProvider = (provider: string) => `to ${provider}`;
  /**
   * Neither form contains the number, so the call only settles "This wallet" against "These
   * wallets".
   */
  readonly backupUnreadableTitle = (count: number) =>
    plural(count, {
      one: "This wallet can't be backed up right now",
      other: "These wallets can't be backed up right now",
    });

  readonly cloudBackupAccountCaption = (provider: string) => `${provider} account`;
  readonly cloudBackupAddBackBody = (provider: string) =>
    `Its seed phrase is encrypted and stored in ${provider} again, and your other phones treat it as backed up.`;
  /**
   * Wallet 2 of 5 gives "Backing up wallet 2 of 5…". The noun stays singular because it names the
   * wallet in progress, so no plural form is needed.
   */
  readonly cloudBackupBusyCapturing = (current: number, total: number) =>
    `Backing up wallet ${current} of ${total}…`;
  readonly cloudBackupDisclosureAccount = (provider: string) =>
    `Anyone who can sign in to your ${provider} account on a phone could restore these wallets. Protect that account with a strong password and two-factor sign-in.`;
  /**
   * Names the "Delete backup" action, which is how the label from cloudBackupErase begins.
   * Renaming that label means changing this sentence too, or users are sent to a button they can't
   * find.
   */
  readonly cloudBackupDisclosureOff = (provider: string) =>
    `Turning backup off on this phone keeps the backup in ${provider}. Use Delete backup to remove it.`;
  readonly cloudBackupErase = (provider: string) => `Delete backup from ${provider}`;
  /**
   * Describes the removal of the whole backup for all phones and says that cloud backup turns off.
   * cloudBackupRemoveWalletBody is the text for dropping a single wallet; swapping the two would
   * badly misstate what is about to be deleted.
   */
  readonly cloudBackupEraseBody = (provider: string) =>
    `Everything this app keeps in ${provider} is deleted: every seed phrase, contact and setting, from every phone. Your wallets stay on this phone. Cloud backup turns off; turn it on again later to start a fresh backup.`;
  /**
   * Tells the user to turn cloud backup off and on again, as cloudBackupErrorAuthRevoked and
   * cloudBackupErrorRemoteDeleted also do. All three depend on that switch making a fresh
   * connection, so they have to be reworded together if it stops doing so.
   */
  readonly cloudBackupErrorAccountChanged = (provider: string) =>
    `This phone is signed in to a different ${provider} account than the one the backup was made with. Turn cloud backup off and on again to use this account.`;
  readonly cloudBackupErrorAuthRevoked = (provider: string) =>
    `This app's access to ${provider} was removed. Turn cloud backup off and on again to reconnect.`;
  readonly cloudBackupErrorNoAccount = (provider: string) =>
    `Sign in to ${provider} on this phone to use cloud backup.`;
  readonly cloudBackupErrorQuota = (provider: string) => `Your ${provider} storage is full.`;
  readonly cloudBackupErrorRemoteDeleted = (provider: string) =>
    `The backup was deleted from ${provider}. Turn cloud backup off and on again to start a new one.`;
  /**
   * Sends the user to the provider's settings, unlike the errors cured by switching the backup off
   * and on, because the obstacle lies outside this app.
   */
  readonly cloudBackupErrorRestricted = (provider: string) =>
    `${provider} isn't available to this app. Check your ${provider} settings.`;
  readonly cloudBackupExplainer = (provider: string) =>
    `Keeps an encrypted copy of your wallets in ${provider}. Only a phone signed in to your ${provider} account can unlock it, so a new phone can bring every wallet back.`;
  /**
   * A letter for the unit reads the same for 1 and for 5, which is why no plural form is needed
   * here or in cloudBackupInMinutes.
   */
  readonly cloudBackupInHours = (hours: number) => `in ${hours}h`;
  readonly cloudBackupInMinutes = (minutes: number) => `in ${minutes}m`;
  readonly cloudBackupNotConfigured = (provider: string) =>
    `This version of the app can't sign in to ${provider} yet. Update the app, or contact support.`;
  readonly cloudBackupNoticeDisabled = (provider: string) =>
    `Cloud backup is off on this phone. The backup stays in ${provider}.`;
  readonly cloudBackupOfferDoneBody = (provider: string) =>
    `This wallet is in your ${provider} backup. Cloud Backup keeps it up to date from now on.`;
  readonly cloudBackupOfferDoneTitle = (provider: string) => `Backed up to ${provider}`;
  readonly cloudBackupOfferTitle = (provider: string) => `Back up to ${provider}?`;
  readonly cloudBackupOfferWorking = (provider: string) => `Backing up to ${provider}…`;
  readonly cloudBackupRemoveWalletBody = (provider: string) =>
    `Its seed phrase is deleted from ${provider} for good and won't be backed up again from any of your phones. The wallet itself stays where it is. Make sure its seed phrase is written down first.`;
  /**
   * Says outright that the backup loses nothing, to set restoring apart from
   * cloudBackupRemoveWalletBody, which deletes the stored seed phrase.
   */
  readonly cloudBackupRestoreWalletBody = (provider: string) =>
    `The wallet is recreated on this phone from the seed phrase kept in ${provider}, and its balance and history are recovered from the network. Nothing is removed from the backup.`;
  readonly cloudBackupStatusLastBackedUp = (when: string) => `Last backed up ${when}`;
  readonly cloudBackupStatusRetrying = (when: string) => `Will retry ${when}`;
  /**
   * Noun, verb and pronoun all change with the count, "1 wallet backs up once it finishes" against
   * "2 wallets back up once they finish", so each form holds the full sentence instead of a
   * fragment.
   */
  readonly cloudBackupStatusWalletsDeferred = (count: number) =>
    plural(count, {
      one: '1 wallet backs up once it finishes recovering',
      other: `${count} wallets back up once they finish recovering`,
    });
  readonly cloudBackupStatusWalletsNeedAttention = (count: number) =>
    plural(count, { one: "1 wallet couldn't be backed up", other: `${count} wallets couldn't be backed up` });
  readonly cloudBackupStatusWalletsWaiting = (count: number) =>
    plural(count, { one: '1 wallet waiting to back up', other: `${count} wallets waiting to back up` });
  readonly cloudBackupToggleLabel = (provider: string) => `Back up to ${provider}`;

  readonly cloudRestoreBackedUp = (when: string) => `Backed up ${when}`;
  /**
   * The zero form covers a backup that has other data but no wallet to restore: 0 gives "Restore
   * data", 1 "Restore 1 wallet" and 4 "Restore 4 wallets". Without it the button would offer to
   * restore 0 wallets.
   */
  readonly cloudRestoreButton = (count: number) =>
    plural(count, { zero: 'Restore data', one: 'Restore 1 wallet', other: `Restore ${count} wallets` });
  readonly cloudRestoreDecoysTitle = (count: number) =>
    plural(count, {
      one: 'Your backup includes 1 decoy wallet',
      other: `Your backup includes ${count} decoy wallets`,
    });
  readonly cloudRestoreDoneAlreadyHere = (count: number) =>
    plural(count, {
      one: '1 wallet was already on this phone.',
      other: `${count} wallets were already on this phone.`,
    });
  /**
   * Quotes the menu entry, so the words "Restore from" plus the provider must stay the same as the
   * result of cloudRestoreEntry.
   */
  readonly cloudRestoreDoneEnrolLater = (provider: string) =>
    `Your wallets are restored. Connecting this phone to the backup didn't finish; it will be retried next time you open Restore from ${provider}.`;
  /**
   * Only the first sentence varies, so plural sits inside the template and the closing sentence is
   * written once. For 0 the result is "Nothing was restored yet. Come back to continue the rest."
   */
  readonly cloudRestoreDoneStoppedBody = (count: number) =>
    `${plural(count, { zero: 'Nothing was restored yet.', one: '1 wallet is on this phone.', other: `${count} wallets are on this phone.` })} Come back to continue the rest.`;
  /**
   * The zero form has no "yet", unlike the one in cloudRestoreDoneStoppedBody: this heading
   * reports a finished run, the other a run that can go on.
   */
  readonly cloudRestoreDoneTitle = (count: number) =>
    plural(count, {
      zero: 'Nothing was restored',
      one: '1 wallet restored',
      other: `${count} wallets restored`,
    });
  readonly cloudRestoreEntry = (provider: string) => `Restore from ${provider}`;
  /**
   * Joining "contacts" and "settings" gives "contacts and settings", which cloudRestoreExtrasLine
   * turns into "Also restores your contacts and settings." The pieces are therefore lower-case
   * nouns without "your" or a full stop.
   */
  readonly cloudRestoreExtrasJoin = (first: string, last: string) => `${first} and ${last}`;
  readonly cloudRestoreExtrasLine = (extras: string) => `Also restores your ${extras}.`;
  readonly cloudRestoreFailedHeading = (count: number) =>
    plural(count, { one: "1 wallet couldn't be restored", other: `${count} wallets couldn't be restored` });
  readonly cloudRestoreFoundTitle = (count: number) =>
    plural(count, { one: '1 wallet found', other: `${count} wallets found` });
  readonly cloudRestoreNothingFoundBody = (provider: string) =>
    `There's no wallet backup in this ${provider} account. If you backed up from another phone, make sure this one is signed in to the same account.`;
  readonly cloudRestorePlanning = (provider: string) => `Looking for a backup in ${provider}…`;
  /**
   * Without a closing full stop, as it labels a step in progress. cloudRestoreResumeCount is a
   * full sentence about wallets already present.
   */
  readonly cloudRestoreProgressWallets = (current: number, total: number) =>
    `Restoring wallet ${current} of ${total}`;
  readonly cloudRestoreResumeBanner = (provider: string) => `A restore from ${provider} was interrupted.`;
  readonly cloudRestoreResumeCount = (restored: number, total: number) =>
    `${restored} of ${total} wallets on this phone.`;
  /**
   * The count changes the opening sentence alone. With 2 the text is "2 wallets were already
   * restored last time. The rest continue from here." Each form keeps its own full stop, since the
   * template adds just a space.
   */
  readonly cloudRestoreResumeNote = (count: number) =>
    `${plural(count, { one: '1 wallet was already restored last time.', other: `${count} wallets were already restored last time.` })} The rest continue from here.`;
  /**
   * "More" means in addition to the wallets that this app version can read, so the count must
   * leave those out.
   */
  readonly cloudRestoreUnknownWallets = (count: number) =>
    plural(count, {
      one: '1 more wallet needs a newer version of this app.',
      other: `${count} more wallets need a newer version of this app.`,
    });
  readonly cloudRestoreUnsupportedBody = (provider: string) =>
    `Restoring from ${provider} isn't available on this device.`;

  readonly contactsEmptyForCoin = (coin: string) => `No ${coin} contacts yet`;

  readonly ddCoinAddressLabel = (coin: string) => `${coin} address`;

  /**
   * Meant to follow another statement about deletion, hence "also". The singular keeps the digit,
   * "your 1 decoy wallet", so that the number is visible in both forms.
   */
  readonly deleteLastWalletDecoysNote = (count: number) =>
    plural(count, {
      one: 'This also deletes your 1 decoy wallet from this phone.',
      other: `This also deletes your ${count} decoy wallets from this phone.`,
    });

  readonly duressBackupIncluded = (provider: string) => `Included in your ${provider} backup.`;
  /**
   * Covers decoys found in the backup but missing on the device; a count of all decoys would
   * overstate it.
   */
  readonly duressBackupNotOnPhone = (count: number) =>
    plural(count, {
      one: '1 decoy wallet is in your backup but not on this phone.',
      other: `${count} decoy wallets are in your backup but not on this phone.`,
    });
  readonly duressDecoysCta = (count: number) =>
    plural(count, { one: 'Create 1 decoy wallet', other: `Create ${count} decoy wallets` });
  /**
   * Subject and verb come from plural and the tail is shared: 1 starts "Your 1 decoy wallet is
   * deleted from this phone", 3 starts "Your 3 decoy wallets are deleted from this phone". The
   * forms end without a space, which the template supplies.
   */
  readonly duressDeleteDecoysBody = (count: number) =>
    `${plural(count, { one: 'Your 1 decoy wallet is deleted', other: `Your ${count} decoy wallets are deleted` })} from this phone, with any funds in them. Save their recovery phrases first if they hold funds.`;
  /**
   * Says the same as duressDeleteDecoysBody plus "and from your backup". Choose it only when the
   * deletion reaches the backup, because the user decides on the strength of that phrase.
   */
  readonly duressDeleteDecoysBodyWithBackup = (count: number) =>
    `${plural(count, { one: 'Your 1 decoy wallet is deleted', other: `Your ${count} decoy wallets are deleted` })} from this phone and from your backup, with any funds in them. Save their recovery phrases first if they hold funds.`;
  /**
   * The closing sentence about real wallets holds for one decoy or many, so it stays outside
   * plural.
   */
  readonly duressDoneBody = (count: number) =>
    `${plural(count, { one: 'Your duress PIN opens 1 decoy wallet.', other: `Your duress PIN opens ${count} decoy wallets.` })} Your real wallets stay hidden.`;
  readonly duressFaceBanner = (biometric: string) => `${biometric} is on. It may open your real wallets.`;
  readonly duressFaceBody = (biometric: string) =>
    `${biometric} opens the wallets you used last. If someone makes you unlock with it, they could see your real wallets.`;
  readonly duressFaceKeep = (biometric: string) => `Keep ${biometric}`;
  readonly duressFaceTitle = (biometric: string) => `Turn off ${biometric}?`;
  readonly duressFaceTurnOff = (biometric: string) => `Turn off ${biometric}`;
  /**
   * States a rule the unlock code has to honour: after a duress unlock the biometric keeps opening
   * decoys until the real PIN is entered. duressFaceBody, in contrast, warns of the real wallets
   * being opened.
   */
  readonly duressHowFaceBody = (biometric: string) =>
    `${biometric} opens the wallets you used last. After a duress unlock, it keeps opening the decoys until you enter your real PIN.`;
  /**
   * "It" and "them" refer back to the decoys, so the second sentence differs as well and each form
   * carries both sentences.
   */
  readonly duressStatusOffBody = (count: number) =>
    plural(count, {
      one: 'Your 1 decoy wallet is kept. Turn duress mode on to use it again.',
      other: `Your ${count} decoy wallets are kept. Turn duress mode on to use them again.`,
    });
  /**
   * "Them" and "it" have nothing to refer to within this text; it relies on a heading or line
   * shown with it that names the wallets and the backup.
   */
  readonly duressTipCloudBackupBody = (provider: string) =>
    `Someone with your unlocked phone could reinstall the app and restore them from ${provider}. Turn it off to prevent this.`;
  /**
   * Here the varying part sits in the middle. With 2 it reads "Your 2 decoy wallets and their
   * funds stay", and the template goes on with "on this phone", so the forms carry no full stop.
   */
  readonly duressTurnOffBody = (count: number) =>
    `Your duress PIN stops working. ${plural(count, { one: 'Your 1 decoy wallet and its funds stay', other: `Your ${count} decoy wallets and their funds stay` })} on this phone, and you can turn duress mode on again later.`;

  /**
   * Bitcoin-like networks refuse to relay outputs under a small limit, so this reports a floor for
   * the amount, not a shortage of funds.
   */
  readonly failureBelowDust = (amount: string) =>
    `The smallest amount you can send to this address is ${amount}.`;
  /**
   * The fiat value is marked as approximate by the template, so the argument should not carry its
   * own "about" or ≈.
   */
  readonly failureBelowDustFiat = (amount: string, fiat: string) =>
    `The smallest amount you can send to this address is ${amount} (about ${fiat}).`;
  /**
   * Names the coin that pays fees, which for a token transfer differs from the coin being sent.
   * Passing the token's ticker would tell the user to top up the wrong asset.
   */
  readonly failureNativeFeeShortfall = (ticker: string) => `Not enough ${ticker} to cover the network fee.`;
  readonly failureNativeFeeShortfallAmount = (amount: string, ticker: string) =>
    `Not enough ${ticker} to cover the network fee. You need ${amount}.`;
  /**
   * A new Solana account must receive enough to meet the network's minimum balance, so a first
   * payment has a floor that later ones don't. SOL is fixed in the text, and the amount still
   * needs its own unit.
   */
  readonly failureRentFirstPayment = (amount: string) =>
    `This address holds no SOL yet, so the first payment to it must be at least ${amount}.`;
  /**
   * Solana lets an account be emptied completely or keep the minimum, but not stay in between.
   * With a minimum of 0.00089 SOL, leaving 0.0005 is refused while leaving 0 is accepted, which is
   * why the text offers Max as a way out.
   */
  readonly failureRentLeavesTooLittle = (amount: string) =>
    `Solana wallets must keep at least ${amount}, or nothing at all. Send a little less, or tap Max to send everything.`;
  readonly failureStakeBelowMinimum = (amount: string) => `The minimum stake is ${amount}.`;
  /**
   * Concerns what stays unstaked, while failureStakeBelowMinimum concerns the stake itself. Both
   * mention limits, but the cure is to stake less in one case and more in the other.
   */
  readonly failureStakeKeepForFees = (amount: string) =>
    `Leave at least ${amount} unstaked to pay network fees later. Max stakes the most you can.`;

  readonly historyDaysAgo = (days: number) => `${days}d ago`;
  readonly historyHoursAgo = (hours: number) => `${hours}h ago`;
  readonly historyMinutesAgo = (minutes: number) => `${minutes}m ago`;
  /**
   * The compact form, "3/10 confirmations"; lockedConfirmations writes the same pair as "3 of 10
   * confirmations".
   */
  readonly historyStatusPending = (confirmations: number, required: number) =>
    `${confirmations}/${required} confirmations`;
  readonly historySwapPair = (from: string, to: string) => `${from} → ${to}`;

  readonly lockedAmountsLocked = (amount: string) => `${amount} locked`;
  readonly lockedConfirmations = (confirmations: number, required: number) =>
    `${confirmations} of ${required} confirmations`;
  /**
   * No noun follows the number, so 1 and 5 need no separate forms; walletShowMoreAssets relies on
   * the same trick.
   */
  readonly lockedMoreAssets = (count: number) => `+${count} more`;
  readonly lockedUnlocksInMin = (minutes: number) => `Unlocks in ~${minutes} min`;

  /**
   * Plural is called twice with the same count so that noun and verb agree around the fixed word
   * "still": 1 gives "1 note still sits", 3 gives "3 notes still sit". Passing different counts to
   * the two calls would break the agreement.
   */
  readonly migrationCardBody = (count: number) =>
    `${plural(count, { one: '1 note', other: `${count} notes` })} still ${plural(count, { one: 'sits', other: 'sit' })} in the older Orchard pool. Moving them to Ironwood keeps your funds on the current pool; each step is one transaction with a small network fee.`;
  readonly migrationCardProgress = (percent: number) => `${percent}% moved`;

  readonly nodePickerCustomRemoved = (node: string) => `Removed ${node}`;
  readonly nodePickerLatencyMs = (milliseconds: number) => `${milliseconds} ms`;
  /**
   * The argument is the node still in use, not the one that failed. nodeSwitched takes the new
   * node, so the two calls of one switch need different values.
   */
  readonly nodeSwitchFailed = (node: string) => `Couldn't switch node. Still on ${node}.`;
  readonly nodeSwitched = (node: string) => `Now using ${node}`;

  readonly offlineBannerFrom = (when: string) => `Showing balances from ${when}`;
  /**
   * A fragment for offlineBannerFrom: "3 May" and "14:05" become "3 May at 14:05", then "Showing
   * balances from 3 May at 14:05".
   */
  readonly offlineWhenDate = (date: string, time: string) => `${date} at ${time}`;
  /**
   * In lower case because it lands in the middle of the offlineBannerFrom sentence.
   */
  readonly offlineWhenYesterday = (time: string) => `yesterday at ${time}`;

  readonly pinTryAgainIn = (seconds: number) => `Try again in ${seconds}s`;

  readonly privatePayArrivesIn = (eta: string) => `In ${eta}`;
  readonly privatePayAvailable = (amount: string) => `${amount} tdUSD available`;
  /**
   * For one hour the words "an hour" replace the digit. There is no leading "in", since
   * privatePayArrivesIn adds it: 2 becomes "about 2 hours", then "In about 2 hours".
   */
  readonly privatePayEtaHours = (hours: number) =>
    plural(hours, { one: 'about an hour', other: `about ${hours} hours` });
  readonly privatePayEtaMinutes = (minutes: number) => `about ${minutes} min`;
  readonly privatePayMaximum = (amount: string) => `The largest payment costs about ${amount} tdUSD.`;
  readonly privatePayMinimum = (amount: string) => `The smallest payment costs about ${amount} tdUSD.`;
  /**
   * With 105 and 80 the text is "This needs 105 tdUSD. You have 80." The second amount has no unit
   * because the first sentence has just named it.
   */
  readonly privatePayNeedTdusd = (needed: string, available: string) =>
    `This needs ${needed} tdUSD. You have ${available}.`;
  readonly privatePayNetworkStandard = (network: string, standard: string) => `${network} (${standard})`;
  readonly privatePayNote = (amount: string, network: string) => `Private Pay: ${amount} on ${network}`;
  readonly privatePayOnlyAvailable = (amount: string) => `Only ${amount} tdUSD available`;
  readonly privatePayRefusalAddressTitle = (network: string) => `That isn't a valid ${network} address`;
  readonly privatePayRefusalTokenTitle = (token: string) => `${token} can't be paid`;
  readonly privatePayRefusalWrongNetwork = (network: string) => `This checkout wants a payment on ${network}`;
  /**
   * The token varies but Ethereum is part of the wording, so this text fits only while that is the
   * network to switch to. privatePayRefusalWrongNetworkToken names the network that was refused.
   */
  readonly privatePayRefusalWrongNetworkBodyToken = (token: string) =>
    `Switch it to ${token} on Ethereum, then scan the new code.`;
  readonly privatePayRefusalWrongNetworkToken = (token: string, network: string) =>
    `This checkout wants ${token} on ${network}`;
  readonly privatePayStageConverted = (token: string) => `Converted to ${token}`;
  readonly privatePayStageDelivered = (network: string) => `Delivered on ${network}`;

  readonly receiveAccountInactiveNote = (ticker: string) =>
    `Its first ${ticker} deposit activates it on the network. The sender pays a one-time activation fee.`;
  readonly receiveNetworkChip = (network: string) => `${network} network`;
  readonly receiveRequestScanCaption = (amount: string, ticker: string) => `Scan to pay ${amount} ${ticker}`;
  /**
   * The figure has to cover the minimum balance of a fresh account; a smaller one would lead the
   * user to request a deposit the network rejects.
   */
  readonly receiveSolanaFirstDepositNote = (amount: string) =>
    `Its first deposit must cover Solana's minimum balance. Ask for at least ${amount}.`;

  readonly recoveryStatusElapsed = (duration: string) => `Scanning for ${duration}`;
  readonly recoveryStatusRoughEta = (duration: string) => `Roughly ${duration} remaining`;

  /**
   * Explains the download by the recipient's address, whereas saplingParamsBodySpend explains it
   * by the source of the funds. The files are the same, so the two must agree on size and on being
   * kept after one download.
   */
  readonly saplingParamsBodyPay = (size: string) =>
    `This address can only receive in the older Sapling pool. Paying it needs the Sapling proving files (about ${size}), downloaded once and kept on this device.`;
  readonly saplingParamsBodySpend = (size: string) =>
    `Part of this payment comes from funds in the older Sapling pool. Spending them needs the Sapling proving files (about ${size}), downloaded once and kept on this device.`;

  readonly sendAddressErrorInvalid = (network: string) => `This doesn't look like a valid ${network} address`;
  /**
   * The short form for tight spaces: 2 gives "~2 hr". sendArrivesHours writes the same estimate as
   * a phrase.
   */
  readonly sendArrivalHours = (hours: number) => `~${hours} hr`;
  /**
   * One hour reads "arrives in about an hour" and two "arrives in about 2 hours". It starts in
   * lower case so it can follow other text on a line.
   */
  readonly sendArrivesHours = (hours: number) =>
    plural(hours, { one: 'arrives in about an hour', other: `arrives in about ${hours} hours` });
  readonly sendArrivesMinutes = (minutes: number) => `arrives in about ${minutes} min`;
  readonly sendAvailable = (amount: string) => `${amount} available`;
  readonly sendFeeNeedNative = (ticker: string) => `Add ${ticker} to cover the network fee`;
  readonly sendFeeNote = (amount: string, ticker: string) => `The network fee is ${amount} ${ticker}.`;
  readonly sendFeeRateGwei = (rate: string) => `${rate} gwei`;
  readonly sendFeeRateSatPerVb = (rate: string) => `${rate} sat/vB`;
  readonly sendFeeUpTo = (amount: string) => `Up to ${amount}`;
  readonly sendLocked = (amount: string, ticker: string) => `${amount} ${ticker} locked until confirmed`;
  readonly sendMemoCounter = (length: number, maximum: number) => `${length} / ${maximum}`;
  readonly sendNetworkBadge = (ticker: string, network: string) => `${ticker} on ${network}`;
  readonly sendReviewAccountSetupCaption = (token: string) =>
    `Opens their ${token} account. Only needed once.`;
  /**
   * Puts a plus sign and a space before the amount, for a second part of a total; the argument
   * must not bring its own sign.
   */
  readonly sendReviewTotalPlus = (amount: string) => `+ ${amount}`;
  readonly sendReviewUnderCent = (amount: string) => `< ${amount}`;
  readonly sendScanWrongNetwork = (coin: string) =>
    `That payment request isn't for your ${coin} wallet. Switch wallets to pay it.`;
  readonly sendSettlesIn = (minutes: number) => `Settles in about ${minutes} min`;
  readonly sendShareSubject = (coin: string) => `${coin} transaction`;
  /**
   * Has no singular form because a split yields at least two transactions; don't show it for a
   * single one.
   */
  readonly sendTxSplitNote = (count: number) => `This send was split into ${count} transactions.`;
  readonly sendViewOnExplorer = (explorer: string) => `View on ${explorer}`;

  readonly settingsAppVersion = (version: string, build: string) => `Version ${version} (${build})`;

  readonly shieldCardBody = (amount: string) => `${amount} is public on-chain. Shield it to keep it private.`;
  readonly shieldConfirmTitle = (amount: string) => `Shield ${amount}?`;
  /**
   * Speaks of work submitted but not yet confirmed, so it must not be worded as if the funds were
   * already shielded.
   */
  readonly shieldSubmitted = (amount: string) => `Shielding ${amount} — it shows as shielded once confirmed.`;

  /**
   * A duration phrase without "in". For 2 it gives "about 2 days", which stakingStartsIn turns
   * into "Starts earning in about 2 days".
   */
  readonly stakingAboutDays = (days: number) =>
    plural(days, { one: 'about 1 day', other: `about ${days} days` });
  readonly stakingAboutHours = (hours: number) =>
    plural(hours, { one: 'about 1 hour', other: `about ${hours} hours` });
  readonly stakingAboutMinutes = (minutes: number) =>
    plural(minutes, { one: 'about 1 minute', other: `about ${minutes} minutes` });
  readonly stakingAmountMinimum = (amount: string) => `Minimum ${amount}`;
  readonly stakingCardEmpty = (ticker: string) => `Earn rewards on your ${ticker}`;
  readonly stakingCardStaked = (amount: string) => `${amount} staked`;
  readonly stakingCommission = (percent: string) => `${percent}% commission`;
  readonly stakingDoneBody = (amount: string, validator: string, duration: string) =>
    `${amount} with ${validator}. It starts earning in ${duration}.`;
  /**
   * Used in place of stakingDoneBody when no duration is known. It points to the end of the epoch
   * because stake on Solana takes effect at an epoch boundary.
   */
  readonly stakingDoneBodySoon = (amount: string, validator: string) =>
    `${amount} with ${validator}. It starts earning when this epoch ends.`;
  /**
   * The two days are fixed text, not computed; they stem from the length of a Solana epoch.
   */
  readonly stakingEmptyBody = (ticker: string) =>
    `Stake ${ticker} with a validator to earn rewards. Unstaking takes up to about 2 days.`;
  readonly stakingLastReward = (amount: string) => `Last reward ${amount}`;
  readonly stakingReadyIn = (duration: string) => `Ready to withdraw in ${duration}`;
  readonly stakingStakeCta = (ticker: string) => `Stake ${ticker}`;
  readonly stakingStartsIn = (duration: string) => `Starts earning in ${duration}`;
  /**
   * The duration sits between commas: "when this epoch ends, in about 6 hours".
   * stakingUnstakeBodySoon drops that part and is otherwise the same. Both name the Withdraw
   * button, so its label has to match.
   */
  readonly stakingUnstakeBody = (amount: string, duration: string) =>
    `${amount} stops earning and can be withdrawn when this epoch ends, in ${duration}. Then tap Withdraw to move it back to your wallet.`;
  readonly stakingUnstakeBodySoon = (amount: string) =>
    `${amount} stops earning and can be withdrawn when this epoch ends. Then tap Withdraw to move it back to your wallet.`;
  readonly stakingWithdrawBody = (amount: string) => `${amount} goes back to your wallet.`;

  readonly syncDetailsApproximateProgress = (percent: number) => `About ${percent}%`;
  readonly syncDetailsBlocksValue = (current: string, total: string) => `${current} of ${total}`;
  readonly syncDetailsDownloadKbValue = (speed: string) => `${speed} KB/s`;
  readonly syncDetailsDownloadMbValue = (speed: string) => `${speed} MB/s`;
  readonly syncDetailsSpeedValue = (speed: string) => `~${speed} blocks/s`;
  readonly syncEtaHoursMinutes = (hours: number, minutes: number) => `${hours}h ${minutes}m left`;
  readonly syncEtaMinutes = (minutes: number) => `${minutes}m left`;
  /**
   * Adds "about" for an estimated share of the scan; syncScanningPercent states the figure as
   * exact.
   */
  readonly syncScanningApproximatePercent = (percent: number) => `Scanning… about ${percent}%`;
  readonly syncScanningEta = (eta: string) => `Scanning… (${eta})`;
  readonly syncScanningPercent = (percent: number) => `Scanning… ${percent}%`;
  /**
   * The dots after "Scanning" are dropped once both figures are shown, so 40 and "5m left" give
   * "Scanning 40% (5m left)". syncSyncingPercentEta follows the same pattern.
   */
  readonly syncScanningPercentEta = (percent: number, eta: string) => `Scanning ${percent}% (${eta})`;
  readonly syncSyncingEta = (eta: string) => `Syncing… (${eta})`;
  readonly syncSyncingPercent = (percent: number) => `Syncing… ${percent}%`;
  readonly syncSyncingPercentEta = (percent: number, eta: string) => `Syncing ${percent}% (${eta})`;

  readonly walletReceivedApprox = (fiat: string) => `≈ ${fiat}`;
  readonly walletReceivedCount = (confirmations: number, required: number) =>
    `${confirmations} of ${required}`;
  /**
   * The phrase must follow "Spendable" directly: "in about 20 min" works, while "about 20 min"
   * would not.
   */
  readonly walletReceivedPendingBody = (when: string) => `Spendable ${when}. Until then it shows as pending.`;
  readonly walletReceivedSettledBody = (confirmations: number) =>
    `Final after ${confirmations} confirmations.`;
  /**
   * The forms hold just the count and its noun, placed inside a longer sentence. With 1 and "in
   * about 10 min" it ends "after 1 more confirmation, in about 10 min."
   */
  readonly walletReceivedSpendableNowBody = (remaining: number, eta: string) =>
    `You can spend it now. It becomes final after ${plural(remaining, { one: '1 more confirmation', other: `${remaining} more confirmations` })}, ${eta}.`;
  /**
   * The noun is written once, after the first count: (1, "in about 10 min", 6, "in about an hour")
   * gives "Spendable after 1 confirmation, in about 10 min. Final after 6, in about an hour." The
   * second count stays bare, so it needs no plural.
   */
  readonly walletReceivedSpendableSoonBody = (
    spendableAfter: number,
    spendableEta: string,
    finalAfter: number,
    finalEta: string,
  ) =>
    `Spendable after ${plural(spendableAfter, { one: '1 confirmation', other: `${spendableAfter} confirmations` })}, ${spendableEta}. Final after ${finalAfter}, ${finalEta}.`;
  /**
   * Includes the leading "in", unlike privatePayEtaHours, because the received-payment messages
   * add none themselves. Swapping the two helpers would lose the word or double it.
   */
  readonly walletReceivedWaitHours = (hours: number) =>
    plural(hours, { one: 'in about an hour', other: `in about ${hours} hours` });
  readonly walletReceivedWaitMinutes = (minutes: number) => `in about ${minutes} min`;
  readonly walletShowMoreAssets = (count: number) => `Show ${count} more`;
  readonly walletSyncingConnected = (network: string) => `Connected to the ${network} network`;

  readonly xBrowserConnectBody = (site: string) => `${site} is asking to connect to your Zano wallet.`;
  readonly xBrowserEthConnectBody = (site: string) => `${site} is asking to connect to your Ethereum wallet.`;
  readonly xBrowserEthSignBody = (site: string) =>
    `${site} is asking you to sign a message with your Ethereum key.`;
  /**
   * The domain is the one written in the message and the site is the one asking. In the wrong
   * order the warning would present the claimed domain as the requester.
   */
  readonly xBrowserEthSignDomainMismatch = (domain: string, site: string) =>
    `This sign-in message is for ${domain}, not ${site}. It may be a phishing attempt.`;
  readonly xBrowserEthSignInBody = (site: string) =>
    `${site} is asking you to sign in with your Ethereum wallet.`;
  readonly xBrowserEthSignTypedBody = (site: string) =>
    `${site} is asking you to sign structured data. Review every field before approving.`;
  /**
   * The result is a bare quantity, "1 byte" or "68 bytes", leaving the label to the caller.
   */
  readonly xBrowserEthTxDataBytes = (count: number) =>
    plural(count, { one: '1 byte', other: `${count} bytes` });
  readonly xBrowserEthTxRawUnits = (units: string) => `${units} units`;
  /**
   * Describes an approval without an upper limit, which lets the spender move tokens later without
   * asking again. It would overstate an approval for a fixed amount.
   */
  readonly xBrowserEthTxUnlimitedWarning = (spender: string, token: string) =>
    `${spender} could move all of your ${token} at any time, now or later. Only approve if you trust this site.`;
  readonly xBrowserEthWatchBody = (site: string) => `${site} suggests adding this token to your wallet.`;
  readonly xBrowserRemoveConfirmBody = (name: string) => `${name} will be removed from your dApps.`;
  readonly xBrowserRemoved = (name: string) => `${name} removed`;
  /**
   * The singular keeps the digit, "Resume 1 open tab", so the label has the same shape for each
   * count.
   */
  readonly xBrowserResumeTabs = (count: number) =>
    plural(count, { one: 'Resume 1 open tab', other: `Resume ${count} open tabs` });
  readonly xBrowserSitesDisconnected = (site: string) => `${site} disconnected`;
  readonly xBrowserSolanaConnectBody = (site: string) =>
    `${site} is asking to connect to your Solana wallet.`;
  readonly xBrowserSolanaRefusedBody = (site: string) =>
    `${site} asked for something this wallet won't sign, so nothing was signed.`;
  readonly xBrowserSolanaSignBody = (site: string) =>
    `${site} is asking you to sign a message with your Solana key.`;
  readonly xBrowserSolanaSignInBody = (site: string) =>
    `${site} is asking you to sign in with your Solana wallet.`;
  /**
   * The singular drops the number altogether: 1 gives "Confirm transaction", 3 gives "Confirm 3
   * transactions". The count tells the user that one approval covers the whole batch.
   */
  readonly xBrowserSolanaTxTitle = (count: number) =>
    plural(count, { one: 'Confirm transaction', other: `Confirm ${count} transactions` });
  readonly xBrowserSpendBody = (site: string) => `Requested by ${site}.`;
  readonly xBrowserSpendSignBody = (site: string) =>
    `${site} is asking you to sign a message with your wallet key.`;
  readonly xBrowserSpendSignInBody = (site: string) =>
    `${site} is asking you to sign in with your Zano wallet.`;
  readonly xBrowserTronConnectBody = (site: string) => `${site} is asking to connect to your TRON wallet.`;
  readonly xBrowserTronSignBody = (site: string) =>
    `${site} is asking you to sign a message with your TRON key.`;
  /**
   * On TRON a first transfer to an unused address also creates its account, and the sender pays
   * for it. The amount is that extra cost, unit included, and not the transfer.
   */
  readonly xBrowserTronTxActivationNote = (amount: string) =>
    `Includes ${amount} to activate the recipient's address.`;
  /**
   * Returns a plain duration such as "45 seconds"; what happens after it has to be said by the
   * label beside it.
   */
  readonly xBrowserTronTxExpiresSeconds = (seconds: number) =>
    plural(seconds, { one: '1 second', other: `${seconds} seconds` });
  readonly xBrowserTronTxTrc10Token = (tokenId: string) => `TRC-10 token ${tokenId}`;

  readonly xRampAboveMax = (amount: string) => `MoonPay's maximum is ${amount}`;
  readonly xRampBelowMin = (amount: string) => `MoonPay's minimum is ${amount}`;
  readonly xRampBuyLimits = (minimum: string, maximum: string) => `Min ${minimum} · Max ${maximum}`;
  readonly xRampBuyNote = (ticker: string) =>
    `MoonPay takes the payment and checks your ID. The ${ticker} arrives in this wallet.`;
  readonly xRampBuyPlaced = (ticker: string) =>
    `MoonPay is processing your purchase. The ${ticker} arrives in this wallet when it's done.`;
  readonly xRampDepositBanner = (ticker: string) => `Your ${ticker} sale is waiting for your deposit.`;
  readonly xRampDepositSubtitle = (ticker: string) =>
    `MoonPay has set up your sale. Send the ${ticker} to finish it.`;
  /**
   * The ticker appears twice, both times as the coin that pays the fee, which may differ from the
   * coin being sold.
   */
  readonly xRampFeeShortfall = (ticker: string) =>
    `Not enough ${ticker} to cover the network fee. The fee is paid in ${ticker}, so add some and try again.`;
  readonly xRampOrderBuy = (ticker: string) => `Buy ${ticker}`;
  readonly xRampOrderSell = (ticker: string) => `Sell ${ticker}`;
  /**
   * For an offer without a known deadline. xRampRequoteUntil adds one, so an empty string is no
   * substitute there: it would leave "until ." in the sentence.
   */
  readonly xRampRequote = (amount: string) =>
    `MoonPay now offers ${amount}. Accept or decline it from MoonPay's email.`;
  readonly xRampRequoteBanner = (ticker: string) => `Your ${ticker} sale has a new price.`;
  readonly xRampRequoteUntil = (amount: string, until: string) =>
    `MoonPay now offers ${amount}, until ${until}. Accept or decline it from MoonPay's email.`;
  readonly xRampSellNote = (ticker: string) =>
    `MoonPay checks your ID and pays you out. Once the sale is set up there, you send the ${ticker} from this wallet.`;

  readonly xSwapBalance = (amount: string) => `Balance ${amount}`;
  /**
   * With "$95", "$100" and "5" the text compares $95 with about $100 and says "5% less". The
   * percent has to be worked out before the bridge fee is taken off, because the sentence says so.
   */
  readonly xSwapBridgeBelowMarket = (received: string, marketValue: string, percent: string) =>
    `You could get as little as ${received} for ETH worth about ${marketValue} at the market price: ${percent}% less, before the bridge's fee. Deposit anyway only if that is fine with you.`;
  readonly xSwapBridgeFeeIncluded = (fee: string) => `Includes a ${fee} bridge fee`;
  readonly xSwapCtaAddAddress = (ticker: string) => `Add the ${ticker} address`;
  readonly xSwapCtaAddFee = (ticker: string) => `Add ${ticker} for the fee`;
  readonly xSwapCtaNotEnough = (ticker: string) => `Not enough ${ticker}`;
  readonly xSwapDepositAmountChanged = (asked: string, reviewed: string) =>
    `The provider asks for ${asked}. You reviewed ${reviewed}.`;
  readonly xSwapDepositFeeAbout = (fee: string) => `About ${fee}`;
  /**
   * With "12%" it opens "Network fees come to 12% of what you're sending." The advice to swap more
   * rests on fees that hardly depend on the amount, so it would mislead for a charge taken as a
   * percentage.
   */
  readonly xSwapDepositFeeHigh = (percent: string) =>
    `Network fees come to ${percent} of what you're sending. They cost about the same for any amount, so a larger swap pays less of them in proportion.`;
  readonly xSwapDepositFeeLine = (fee: string) => `Plus about ${fee} in network fees`;
  /**
   * The fullest of three variants. xSwapDepositFeeLineUsd leaves out the share and
   * xSwapDepositFeeLine the fiat value too, so a missing price needs a different message and not
   * an empty argument, which would leave "()" behind.
   */
  readonly xSwapDepositFeeLineHigh = (fee: string, fiat: string, percent: string) =>
    `Plus about ${fee} (${fiat}) in network fees, ${percent} of this swap`;
  readonly xSwapDepositFeeLineUsd = (fee: string, fiat: string) =>
    `Plus about ${fee} (${fiat}) in network fees`;
  readonly xSwapDepositNetworkOnly = (network: string) =>
    `Send only over ${network}. Coins sent on another network are lost.`;
  /**
   * For a deposit where the network needs no mention; xSwapDepositSendTo adds it for coins that
   * exist on several networks.
   */
  readonly xSwapDepositSendAmount = (amount: string) => `Send ${amount}`;
  readonly xSwapDepositSendTo = (amount: string, network: string) => `Send ${amount} on ${network}`;
  readonly xSwapDestinationHintTicker = (ticker: string) => `External ${ticker} address`;
  readonly xSwapInvalidAddress = (ticker: string) => `Not a valid ${ticker} address`;
  readonly xSwapMaxHint = (amount: string, ticker: string) => `Maximum ${amount} ${ticker}`;
  readonly xSwapMinHint = (amount: string, ticker: string) => `Minimum ${amount} ${ticker}`;
  readonly xSwapNoAssetsFor = (query: string) => `No assets match “${query}”`;
  readonly xSwapNoWalletsForCoin = (coin: string) => `No ${coin} wallets yet`;
  /**
   * Some coins use one shared address and tell recipients apart by a memo or tag. A payout without
   * it might not be credited, hence the request for an address that needs none.
   */
  readonly xSwapPayoutMemoUnsupported = (provider: string, ticker: string) =>
    `${provider} can't add a memo or tag to the ${ticker} payout. Use an address that doesn't need one.`;
  readonly xSwapQuotes = (count: number) => plural(count, { one: '1 quote', other: `${count} quotes` });
  /**
   * With BTC, "15.2" and ETH it gives "1 BTC ≈ 15.2 ETH". The 1 is fixed, so the rate must be per
   * single unit, not for the amount entered.
   */
  readonly xSwapRateLine = (fromTicker: string, rate: string, toTicker: string) =>
    `1 ${fromTicker} ≈ ${rate} ${toTicker}`;
  readonly xSwapRefundRequiredBy = (provider: string, ticker: string) =>
    `${provider} needs a ${ticker} address to return funds to if the swap fails.`;
  readonly xSwapReviewPairSemantics = (from: string, to: string) => `You're swapping ${from} for ${to}`;
  readonly xSwapRowBridgeFee = (fee: string) => `${fee} bridge fee`;
  /**
   * The confirming, exchanging and sending texts describe successive stages. The network here is
   * the one the deposit was made on, while xSwapStageSendingBody takes the network of the payout.
   */
  readonly xSwapStageConfirmingBody = (network: string) =>
    `Your deposit arrived. Waiting for it to confirm on ${network}.`;
  readonly xSwapStageExchangingBody = (from: string, to: string) => `Converting your ${from} into ${to}.`;
  /**
   * Takes the ticker of the coin being received, not the one deposited, because the conversion is
   * over by this stage.
   */
  readonly xSwapStageSendingBody = (ticker: string, network: string) =>
    `Sending your ${ticker} out over ${network}.`;
  readonly xSwapSummaryArrivalValue = (minutes: number) => `~${minutes} min`;
  /**
   * Labels the switch to entering coin amounts, so the ticker is that of the coin about to be
   * typed.
   */
  readonly xSwapSwitchToCoin = (ticker: string) => `Type the amount in ${ticker}`;
  readonly xSwapTransparentZecOnly = (provider: string) =>
    `${provider} only works with transparent Zcash addresses, the ones starting with t.`;
}
