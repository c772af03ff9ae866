/*
 * Shows the screens of a private payment in the gallery, each in a frame the size of a phone, with
 * states made up from samples. Three records hold the states for the form, the review and the
 * status; the page goes through them in order and draws one screen for each entry. Events lead
 * nowhere, so no price is fetched and nothing is paid. The form samples alone hold state, so that
 * their keypad changes the amount.
 */
import { type ReactNode, useState } from 'react';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkFailure, ServerFailure } from '#/core/error/failures';
import { applyKeypadKey } from '#/core/money/keypad_input';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { PrivatePayPayout } from '../domain/private_pay_payout';
import { PrivatePayQuoteFailure } from '../domain/private_pay_quote';
import { refused } from '../domain/private_pay_resolution';
import { samplePaid, samplePrivatePay } from '../testing/sample_private_pay';
import { PrivatePayFormView } from './form/private_pay_form_view';
import { PrivatePayIntro } from './parts/show_private_pay_intro_sheet';
import { PrivatePayTokens } from './parts/show_private_pay_token_sheet';
import { PrivatePayState } from './private_pay_state';
import { PrivatePayReviewView } from './review/private_pay_review_view';
import { PrivatePayStatusView } from './status/private_pay_status_view';

/**
 * Stands in for every callback and for add, which the views require.
 */
const nothing = () => {};
/**
 * The frame is the positioned parent the keyboard is laid out in, and a size container, so
 * container queries inside measure the frame and not the window. Size containment ignores the
 * content, hence the fixed height. "as const" keeps the position a literal, as the style type
 * demands.
 */
const phone = { position: 'relative', height: 640, margin: '0 -20px', container: 'screen / size' } as const;
/**
 * Pinned to the bottom edge, with the top left open: 'auto 0 0' is top, sides, bottom. The height
 * is also read as a number by FormSample.
 */
const keyboard = { position: 'absolute', inset: 'auto 0 0', height: 260, background: '#26282f' } as const;
const recipient = {
  startTyping: nothing,
  stopTyping: nothing,
  type: nothing,
  clear: nothing,
  paste: nothing,
  scan: nothing,
};
/**
 * The plain case, from which most of the form samples are made by changing a few fields.
 */
const usdc = samplePrivatePay('USDC:ETH', '25');
/**
 * 16 digits before the point and 8 after it, to see how the form, the review and the status cope
 * with a long figure.
 */
const longest = samplePrivatePay('USDE:ETH', '1234567890123456.12345678', 12_345_678_901_234_567_890n);
/**
 * Spread into a sample, so that the payee shown fits the refusal given with it.
 */
const typed = { recipientInput: 'bnb:0x52908400098527886E0F7030069857D2E4169EE7' };

/**
 * The titles are also the React keys. No entry sets a blocker: each gives the balances, the quote
 * or the failure that should lead to one. For the change of the last payment, that is a balance of
 * 0n with 9_597_585n locked. Where a price is missing or failed, the quote is set to null as well,
 * so the sample doesn't show a cost beside it.
 */
const forms: Record<string, PrivatePayState> = {
  'Ready for the review': usdc,
  Empty: PrivatePayState.initial.copyWith({ tdusdBalance: 1_000_000n, zanoBalance: 0n }),
  'The payee decides the token': samplePrivatePay('BTC:BTC', '0.00012345'),
  'No token yet': usdc.copyWith({ payout: null, quote: null }),
  'A price on its way': usdc.copyWith({ quote: null, quoting: true }),
  'More than there is': longest,
  'The change of the last payment': usdc.copyWith({ tdusdBalance: 0n, tdusdLocked: 9_597_585n }),
  'Nothing for the fee': usdc.copyWith({ zanoBalance: 0n }),
  'The fee is locked': usdc.copyWith({ zanoBalance: 0n, zanoLocked: 49_990_000_000_000n }),
  'Below the minimum': usdc.copyWith({
    quote: null,
    quoteFailure: new PrivatePayQuoteFailure('', 'belowMinimum', 500_000n),
  }),
  'No price': usdc.copyWith({ quote: null, quoteFailure: new NetworkFailure('') }),
  'Another network': usdc.copyWith({
    quote: null,
    resolution: refused('wrongNetwork', { network: 'Base', token: 'USDC' }),
  }),
  'No payment code': usdc.copyWith({ ...typed, quote: null, resolution: refused('notPaymentCode') }),
};

/**
 * The step isn't set here, since the page sets it to 'review' for each entry as it draws them. The
 * notices, the failure and the paying flag are laid over an otherwise complete payment.
 */
const reviews: Record<string, PrivatePayState> = {
  'An ordinary payment': usdc,
  'The longest one': longest.copyWith({ notice: 'priceChanged' }),
  'Slow bitcoins, and a new price': samplePrivatePay('BTC:BTC', '0.00012345').copyWith({
    notice: 'priceExpired',
    quote: null,
  }),
  'A new price, and too little for it': usdc.copyWith({ notice: 'priceChanged', tdusdBalance: 250_000n }),
  'Being paid': samplePrivatePay('XMR:XMR', '0.5').copyWith({ paying: true }),
  'Refused by the bridge': samplePrivatePay('USDT:TRX', '12.5').copyWith({
    payFailure: new ServerFailure('Payouts to this address are closed until tomorrow (DISABLED)', 400),
  }),
};

/**
 * Built with samplePaid from a sample payment and a status. Where the status alone doesn't tell
 * the whole case, a failure or the deposit is added on top, as for a payment that nobody can ask
 * about.
 */
const statuses: Record<string, PrivatePayState> = {
  'On its way': samplePaid(usdc),
  'Nobody can be asked': samplePaid(usdc, { status: 'sending' }).copyWith({
    statusFailure: new NetworkFailure(''),
  }),
  'Nobody knows whether it left': samplePaid(usdc, { status: 'waiting' }).copyWith({
    deposit: { kind: 'leaving', txId: '' },
  }),
  Paid: samplePaid(usdc, { status: 'success', explorerUrl: 'https://explorer.example/tx/1' }),
  'The longest one, paid': samplePaid(longest, { status: 'success' }),
  'Sent back': samplePaid(samplePrivatePay('USDT:TRX', '12.5'), { status: 'refunded' }),
  Failed: samplePaid(usdc, { status: 'failed' }),
  'Never left': samplePaid(usdc, { status: 'expired' }).copyWith({ deposit: { kind: 'unsent', txId: '' } }),
};

/** Only Zano wallets have it. The keypad works. */
export default function PrivatePay({ coin }: GalleryPageProps) {
  // The check can stand first, as this component uses no hooks; those are in FormSample.
  if (coin !== CoinType.zano) {
    return null;
  }
  // The typing sample stands apart from the record, because isTyping belongs to the view and not
  // to the state. The introduction and the token list are drawn without their sheets, in plain
  // boxes.
  return (
    <Samples>
      {Object.entries(forms).map(([title, state]) => (
        <FormSample key={title} title={title} form={state} />
      ))}
      <FormSample title="Typing" form={usdc} isTyping />
      {Object.entries(reviews).map(([title, state]) => (
        <Screen key={title} title={title}>
          <PrivatePayReviewView state={state.copyWith({ step: 'review' })} add={nothing} />
        </Screen>
      ))}
      {Object.entries(statuses).map(([title, state]) => (
        <Screen key={title} title={title}>
          <PrivatePayStatusView state={state} add={nothing} onLeave={nothing} />
        </Screen>
      ))}
      <Sample title="Introduction">
        <div style={{ display: 'grid', margin: '0 -20px' }}>
          <PrivatePayIntro onDone={nothing} />
        </div>
      </Sample>
      <Sample title="Tokens">
        <div style={{ display: 'grid', height: 460, margin: '0 -20px' }}>
          <PrivatePayTokens chosen={PrivatePayPayout.byKey('USDC:ETH')} onPick={nothing} />
        </div>
      </Sample>
    </Samples>
  );
}

interface ScreenProps {
  readonly title: string;
  /**
   * In pixels. Left out, it is 0 and no keyboard is drawn.
   */
  readonly keyboardHeight?: number;
  readonly children: ReactNode;
}

function Screen({ title, keyboardHeight = 0, children }: ScreenProps) {
  // The same number goes into the --keyboard-height variable and decides whether the block is
  // drawn. The block takes its own height from the keyboard style, so callers should pass that
  // height or 0: with 260 the variable reads 260px and matches the block.
  return (
    <Sample title={title}>
      <div style={{ ...phone, '--keyboard-height': `${keyboardHeight}px` }}>
        <ZareriBackground>{children}</ZareriBackground>
        {keyboardHeight > 0 && <div style={keyboard} />}
      </div>
    </Sample>
  );
}

interface FormSampleProps {
  readonly title: string;
  readonly form: PrivatePayState;
  readonly isTyping?: boolean;
}

function FormSample({ title, form, isTyping = false }: FormSampleProps) {
  // The given state is only the starting point. Later changes come from the keypad, and a new form
  // prop wouldn't replace them.
  const [state, setState] = useState(form);
  // A key changes the amount alone, with six decimals for every sample, while the quote stays as
  // it was. The height comes from the keyboard style, so the space kept free and the block drawn
  // agree.
  return (
    <Screen title={title} keyboardHeight={isTyping ? keyboard.height : 0}>
      <PrivatePayFormView
        state={state}
        add={nothing}
        isTyping={isTyping}
        recipient={recipient}
        onKey={(key) => setState(state.copyWith({ amountInput: applyKeypadKey(state.amountInput, key, 6) }))}
        onPasteAmount={nothing}
        onChooseToken={nothing}
        onReview={nothing}
        onTurnOff={nothing}
        onLeave={nothing}
      />
    </Screen>
  );
}
