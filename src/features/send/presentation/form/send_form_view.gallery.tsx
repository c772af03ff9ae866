/*
 * Shows the whole send form in the states that are hard to reach by hand, such as refused
 * payments, missing prices and very long figures. Every sample is one sample form of the coin with
 * a few fields changed, and what the coin is capable of decides which samples there are. Each
 * keeps its own state, which the keypad alone can change; all other actions do nothing.
 */
import { useState } from 'react';
import { chainCapabilities } from '#/config/chain_capabilities';
import { Asset } from '#/core/assets/asset';
import { sampleAddresses, sampleContact } from '#/core/contacts/testing/sample_contacts';
import { SendBlockedFailure } from '#/core/error/send_blocked';
import { InsufficientFundsFailure } from '#/core/error/transaction_errors';
import { applyKeypadKey } from '#/core/money/keypad_input';
import { SyncingSyncStatus } from '#/core/wallet/sync_status';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { sampleSendForm } from '../../testing/sample_send_state';
import type { SendState } from '../send_state';
import { SendFormView } from './send_form_view';

const nothing = () => {};
/**
 * As these do nothing, a sample stays in the mode it was given: tapping the recipient does not
 * start the typing.
 */
const recipient = {
  startTyping: nothing,
  stopTyping: nothing,
  type: nothing,
  enter: nothing,
  paste: nothing,
  clear: nothing,
  pick: nothing,
  openAddressBook: nothing,
  scan: nothing,
};
const sheets = { chooseFeeSpeed: nothing, chooseAsset: nothing, writeMemo: nothing };
/** The lowest in use. */
const phone = { position: 'relative', height: 640, margin: '0 -20px', container: 'screen / size' } as const;
/**
 * Stands in for the system keyboard. The height is a number because the sample also passes it to
 * the form as "260px", so that the space left free and the block drawn there agree.
 */
const keyboard = { position: 'absolute', inset: 'auto 0 0', height: 260, background: '#26282f' } as const;

/**
 * Wide letters and 18 decimals take up the most room that a ticker, a name and an amount are tried
 * with here.
 */
const longest = new Asset({ id: 'x', ticker: 'WWWWWWWWWWWWWWW…', name: 'MMMMMMMMMMMMMMM…', decimals: 18 });

/** The keypad works. */
export default function SendFormGallery({ coin }: GalleryPageProps) {
  const form = sampleSendForm(coin);
  // Spreading false adds nothing, so a sample behind a capability that the coin lacks is simply
  // absent.
  const { aliases, contractTokens, shieldedPools } = chainCapabilities[coin.name];
  const address = sampleAddresses[coin.name];
  const empty: Partial<SendState> = { amountInput: '', destination: '' };
  // Only the destination; the samples that use it add how far the lookup of the alias has come.
  const alias: Partial<SendState> = { destination: '@alice2025' };
  // The titles are also the React keys and have to differ. Later entries win within a sample: the
  // one in dollars has the address ending in 2, which is the second contact's, unless the coin has
  // aliases, whose destination then replaces it. The very large amount has its decimals cut to
  // those of the asset, so 8 decimals leave ".12345678".
  const samples: Record<string, Partial<SendState>> = {
    'Filled in': {},
    Empty: empty,
    'In dollars, for a contact': {
      amountDenomination: 'fiat',
      amountInput: '1250.5',
      destination: `${address}2`,
      ...(aliases && { ...alias, aliasStatus: 'resolved', resolvedAliasAddress: address }),
    },
    'More than there is, and an address of another chain': {
      amountInput: `1234567890123456.${'123456789012345678'.slice(0, form.asset.decimals)}`,
      addressError: 'invalid',
    },
    'Prices on their way': { ...empty, usdPrices: new Map(), usdPricesLoaded: false },
    'Being prepared': { status: 'validating' },
    'Refused by the wallet': { failure: new InsufficientFundsFailure('') },
    'To be prepared after a scan': {
      status: 'validating',
      syncStatus: new SyncingSyncStatus({ current: 1, target: 2 }),
    },
    'Enough only when the last payment has confirmed': {
      balances: new Map([...form.balances].map(([id, balance]) => [id, balance.copyWith({ unlocked: 0n })])),
    },
    ...(aliases && {
      'Nothing for the fee': {
        balances: new Map(),
        ...alias,
        aliasStatus: 'invalid',
        aliasMessage: 'Alias not found',
      },
      'Looking for an alias': { ...alias, aliasStatus: 'resolving', aliasMessage: 'Resolving @alice2025…' },
    }),
    ...(contractTokens && {
      'A token with long names': { asset: longest, amountInput: '1234567.12345678' },
      'To a token itself': { failure: new SendBlockedFailure('', 'mintAddress') },
    }),
    ...(shieldedPools && {
      'With a message': {
        memo: 'Invoice 42, for the boat that we looked at last summer, and the oars that came with it',
      },
      'No message for this address': { destination: 't1Rv4exT7bqhZqi2j7xz8bUHDMxwosrjADU' },
    }),
  };
  // The two typing samples come last and differ in the destination: an empty one, and the address
  // of the sample form.
  return (
    <Samples>
      {Object.entries(samples).map(([title, changes]) => (
        <FormSample key={title} title={title} form={form.copyWith(changes)} />
      ))}
      <FormSample title="Typing a recipient" form={form.copyWith({ destination: '' })} isTyping />
      <FormSample title="Typing an unknown one" form={form} isTyping />
    </Samples>
  );
}

interface FormSampleProps {
  readonly title: string;
  readonly form: SendState;
  readonly isTyping?: boolean;
}

function FormSample({ title, form, isTyping = false }: FormSampleProps) {
  // The form passed in is only the start. Keys typed later change this copy, so the samples do not
  // affect one another.
  const [state, setState] = useState(form);
  const { asset, coin, amountInput } = state;
  // The addresses end in 1, 2 and 3 to tell the contacts apart. The second has a name too long for
  // its row and, where the coin allows it, an alias; the third has neither name nor alias, which
  // leaves only its address to show.
  const contacts = ['Alice', 'Somebody whose name is much longer than any phone is wide', ''].map(
    (name, index) =>
      sampleContact(coin, {
        id: name,
        name,
        address: `${sampleAddresses[coin.name]}${index + 1}`,
        alias: index === 1 && chainCapabilities[coin.name].aliases ? 'somebody' : '',
      }),
  );
  // The keyboard height is given to the form as a CSS variable and is 0 unless the recipient is
  // being typed.
  return (
    <Sample title={title}>
      <div style={{ ...phone, '--keyboard-height': isTyping ? `${keyboard.height}px` : 0 }}>
        <ZareriBackground>
          <SendFormView
            state={state}
            contacts={contacts}
            isTyping={isTyping}
            recipient={recipient}
            sheets={sheets}
            add={nothing}
            onKey={(key) =>
              setState(state.copyWith({ amountInput: applyKeypadKey(amountInput, key, asset.decimals) }))
            }
            onPasteAmount={nothing}
            onReview={nothing}
            onLeave={nothing}
          />
        </ZareriBackground>
        {isTyping && <div style={keyboard} />}
      </div>
    </Sample>
  );
}
