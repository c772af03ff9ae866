/*
 * Leads the duress mode through its whole life on the screen: a second PIN opens decoys in place
 * of the real wallets. Every test starts an app of its own and enters the real PIN first; several
 * then set the mode up, lock the app, and choose with the next PIN which set of wallets opens.
 * Whether decoys pass for ordinary wallets is found by comparison: their addresses must differ
 * from the real ones, while screens and offline balances must be equal. The helpers rely on the
 * page that the step before has left open, so the order of the calls matters.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import type { App } from './driver/app';
import { duressPin, lock, longestDecoyWorkMs, setUpDuress } from './driver/duress';
import { openWallet } from './driver/open_wallet';
import { revealPhrase } from './driver/phrases';
import { readyPin as realPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const { bitcoin, zano } = CoinType;
const newDuressPin = '975310';

/**
 * The app must already be asking for the new PIN. The first entry chooses it, the second answers
 * "Enter it again", so a half-finished choice has to be taken back before this is called.
 */
async function chooseDuressPin(app: App, pin: string): Promise<void> {
  await app.enterPin(pin);
  await app.enterPin(pin);
}

/**
 * Starts on the duress page and stays there. Waiting for the status at the end lets the caller go
 * straight on to the buttons that belong to the mode when it is off.
 */
async function turnOff(app: App): Promise<void> {
  await app.key('duress_turn_off').tap();
  await app.key('duress_turn_off_confirm').tap();
  await app.shows('duress_status', 'Duress mode is off');
}

/** As a shaking finger does. */
async function tapTwice(app: App, key: string): Promise<void> {
  // A trial waits until the key can be tapped, but doesn't tap. The raw touches below wait for
  // nothing, and would otherwise hit a page that still moves.
  await app.key(key).tap({ trial: true });
  const box = await app.key(key).boundingBox();
  if (!box) {
    throw new Error(`"${key}" is not on the screen.`);
  }
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  // The second touch doesn't wait for the first to be answered, so it may land on whatever the
  // first one has brought up at the same place.
  await Promise.all([app.page.touchscreen.tap(x, y), app.page.touchscreen.tap(x, y)]);
}

/**
 * By the name of a screen, its keys and texts in the order of the document. Two walks are equal
 * only if that order is the same too.
 */
type Screens = Record<string, { keys: string[]; texts: string[] }>;

/** What someone sees who looks through the app. */
async function lookAround(app: App): Promise<Screens> {
  const screens: Screens = {};
  const see = async (name: string, key: string) => {
    await app.key(key).first().waitFor();
    await app.overflow(); // Whatever moves has come to rest.
    screens[name] = await app.page.evaluate(() => {
      // Elements hidden by their visibility are left out as well as those that aren't laid out,
      // since nobody sees either.
      const seen = [...document.querySelectorAll<HTMLElement>('#app *')].filter((view) =>
        view.checkVisibility({ visibilityProperty: true }),
      );
      // The numbers of wallets tell when they were made. Nothing else may differ.
      const keys = seen.flatMap(({ dataset }) => dataset.key?.replace(/_\d{13}/, '') ?? []);
      // Takes the text nodes directly below each element, so that a text counts once and not again
      // for everything around it. Blank ones become empty lists, which flatMap drops.
      const texts = seen.flatMap(({ childNodes }) =>
        [...childNodes].flatMap((node) => (node instanceof Text ? node.data.trim() || [] : [])),
      );
      return { keys, texts };
    });
  };
  // The walk begins on the home page and gets back there at its end, so that it can be repeated
  // and other steps can follow.
  await see('home', 'home_receive');
  await app.key('floating_tab_1').tap();
  await see('chains', 'chain_row_zano');
  await app.key('chain_manage_zano').tap();
  await see('wallets', 'wallets_create');
  await app.back();
  await app.key('floating_tab_0').tap();
  await app.key('home_header_settings').tap();
  // This has to hold among the decoys too, although the mode is on by then: the settings must not
  // tell that there is one.
  await app.shows('settings_duress', 'Off');
  await see('settings', 'settings_duress');
  await app.key('settings_security').tap();
  await see('security', 'push_header_back');
  await app.back();
  await app.key('settings_duress').tap();
  await see('duress', 'duress_intro_cta');
  await app.back();
  await app.back();
  return screens;
}

test('the duress PIN opens decoys that look like ordinary wallets, and the real PIN brings those back', async () => {
  const app = await startApp({
    network: 'none',
    wallets: ['bitcoin', 'ethereum', 'zano'],
    width: 360,
    reducesMotion: true,
  });
  await app.enterPin(realPin);
  // Taken before the set-up, this is how the app looks to somebody who has never used the mode.
  const ordinary = await lookAround(app);
  // Zano is opened last, so the address that is copied next is the second of these.
  const real = [await openWallet(app, bitcoin), await openWallet(app, zano)];
  await app.key('home_receive').tap();
  await app.key('receive_copy').tap();
  await app.text('Address copied').waitFor();
  await app.back();
  await setUpDuress(app);

  // The app may have ended since.
  await app.reload();
  await app.text('Zano Wallet').waitFor();
  await app.enterPin(duressPin);
  const decoys = [await app.addressOf('Zano')];
  const copied = () => app.page.evaluate(() => navigator.clipboard.readText());
  // The real address was copied before the set-up, and would give the real wallet away if it could
  // still be pasted here.
  expect(await copied()).toBe('');
  expect(await lookAround(app)).toEqual(ordinary);
  decoys.push(await openWallet(app, bitcoin));
  // Keeps the decoy addresses that are also real ones, so a failure shows which address is shared.
  expect(decoys.filter((address) => real.includes(address))).toEqual([]);

  await lock(app);
  await app.enterPin(realPin);
  // Bitcoin is read before Zano is opened, in the order of the list above. That leaves Zano open
  // for the copy that follows.
  expect([await app.addressOf('Bitcoin'), await openWallet(app, zano)]).toEqual(real);

  // Somebody selects the address, and copies it without the button.
  await app.key('home_receive').tap();
  await app.key('receive_address_full').selectText();
  await app.page.keyboard.press('ControlOrMeta+c');
  await expect.poll(copied).toBe(real[1]);
  await lock(app);
  await app.enterPin(duressPin);
  await app.key('home_receive').waitFor();
  await expect.poll(copied).toBe('');
});

test('without a connection a decoy that was never open is as old as the wallet for which it stands', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360, reducesMotion: true });
  const readHome = async (pin: string) => {
    // Locking comes first in both calls, so each PIN is entered at the lock screen, whichever
    // wallets were open before.
    await lock(app);
    await app.enterPin(pin);
    await app.shows('offline_banner', 'Showing balances from');
    return [await app.key('offline_banner').innerText(), await app.key('home_assets').innerText()];
  };
  await app.enterPin(realPin);
  await app.showsName('Zano Wallet');
  await setUpDuress(app);
  // The set-up still had a connection, but the decoy is opened for the first time after this. It
  // can't fetch a balance of its own, and must show the same time and the same assets as the real
  // wallet.
  await app.setNetwork('none');
  const decoy = await readHome(duressPin);
  expect(await readHome(realPin)).toEqual(decoy);
});

test('the duress mode gets another PIN, is switched off and on, its decoys change, and at last nothing is left', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360 });
  await app.enterPin(realPin);
  await setUpDuress(app);

  await app.key('duress_change_pin').tap();
  await app.enterPin(realPin);
  // This entry is given up by going back. The question then starts anew, so both entries are
  // needed again afterwards.
  await app.enterPin(newDuressPin);
  await app.text('Enter it again').waitFor();
  await app.back();
  await app.text('New duress PIN').waitFor();
  await chooseDuressPin(app, newDuressPin);
  await app.text('Duress PIN changed').waitFor();
  await lock(app);
  // The former duress PIN has to be as wrong as any other once it was changed, and the attempt
  // must not keep the new one from working.
  await app.enterPin(duressPin);
  await app.shows('pin_message', 'Incorrect PIN');
  await app.enterPin(newDuressPin);
  await app.key('home_receive').waitFor();
  await lock(app);
  await app.enterPin(realPin);

  await app.key('home_header_settings').tap();
  await app.shows('settings_duress', 'On');
  await app.key('settings_duress').tap();
  // Turning the mode off keeps the decoys. Turning it on again goes through the introduction, the
  // real PIN and a new choice of the duress PIN.
  await turnOff(app);
  await app.key('duress_turn_on').tap();
  await app.key('duress_intro_cta').tap();
  await app.enterPin(realPin);
  await chooseDuressPin(app, duressPin);
  await app.key('duress_done_cta').tap();

  // The key ends in a part that isn't known beforehand, so its beginning has to do. This phone has
  // no real Solana wallet, and the decoy is added by hand.
  const solana = app.page.locator('[data-key^="duress_decoy_solana_"]');
  await app.key('duress_add_decoy').tap();
  await app.key('duress_add_solana').tap();
  await solana.tap({ timeout: longestDecoyWorkMs });
  await app.key('duress_decoy_phrase').tap();
  expect((await revealPhrase(app, realPin)).split(' ')).toHaveLength(12);
  await app.back();
  await solana.tap();
  await app.key('duress_decoy_remove').tap();
  await app.key('duress_remove_confirm').tap();
  await solana.waitFor({ state: 'detached' });

  await turnOff(app);
  // Deleting the decoys is a step of its own after the mode is off. From then on the duress PIN
  // must be refused like a wrong one.
  await app.key('duress_delete_decoys').tap();
  await app.key('duress_delete_confirm').tap();
  await app.shows('settings_duress', 'Off');
  await lock(app);
  await app.enterPin(duressPin);
  await app.shows('pin_message', 'Incorrect PIN');
});

test('who taps twice skips no question, and fingerprint unlock that stays on can be turned off later', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360, sensor: true });
  await app.enterPin(realPin);
  await app.key('home_header_settings').tap();
  await app.key('settings_security').tap();
  await app.key('security_biometrics').tap();
  await app.page.locator('[data-key="security_biometrics"][aria-checked="true"]').waitFor();
  await app.back();
  await app.key('settings_duress').tap();
  await app.key('duress_intro_cta').tap();
  await app.enterPin(realPin);
  await app.enterPin(duressPin);
  await app.text('Enter it again').waitFor();
  // All but the last digit, which is tapped twice below. That works because the duress PIN ends in
  // 0.
  await app.enterPin(duressPin.slice(0, -1));
  await tapTwice(app, 'pin_key_0');
  // The second touch must not answer the question about the fingerprint, which the next step still
  // has to find open.
  await tapTwice(app, 'duress_decoys_cta');
  await app.key('duress_biometrics_keep').tap();
  await app.key('duress_done_cta').tap({ timeout: longestDecoyWorkMs });
  await app.key('duress_biometric_banner_off').tap();
  await app.key('duress_biometric_banner').waitFor({ state: 'detached' });
});

test('a wallet that is added from the lock screen with the duress PIN is one of the decoys', async () => {
  const app = await startApp({ network: 'none', wallets: ['bitcoin'], width: 360, reducesMotion: true });
  await app.enterPin(realPin);
  const real = await app.addressOf('Bitcoin');
  await setUpDuress(app);

  await lock(app);
  await app.key('unlock_switch_wallet').tap();
  await app.key('chain_manage_bitcoin').tap();
  await app.key('wallets_create').tap();
  // The lock screen doesn't know yet whose wallets are meant. The PIN given here decides to which
  // set the new one belongs.
  await app.shows('pin_message', 'Adding a wallet needs the PIN');
  await app.page.keyboard.type(duressPin); // The lock screen below has the same keys.
  const added = await app.addressOf('Bitcoin');
  await app.key('floating_tab_1').tap();
  await app.text('Bitcoin 2').waitFor();

  await lock(app);
  await app.enterPin(realPin);
  expect(await app.addressOf('Bitcoin')).toBe(real);
  expect(added).not.toBe(real);
  await app.key('floating_tab_1').tap();
  await app.text('Bitcoin Wallet').waitFor();
  // A count doesn't wait, so the name of the real wallet has to be there first. Otherwise a list
  // not yet drawn would pass.
  expect(await app.text('Bitcoin 2').count()).toBe(0);
});

test('on a low phone every key of the PIN is in sight and free, whatever is said above', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], reducesMotion: true });
  await app.page.setViewportSize({ width: 320, height: 640 });
  await app.enterPin(realPin);
  await app.key('home_receive').tap();
  await app.key('receive_copy').tap();
  await app.back();
  await app.key('home_header_settings').tap();
  await app.key('settings_duress').tap();
  await app.key('duress_intro_cta').tap();
  // The upper and lower edge in pixels from the top of the screen: a key at 560 that is 64 high
  // ends at 624, within the 640 of this phone.
  const edges = async (key: string) => {
    const { y = 0, height = 0 } = (await app.key(key).boundingBox()) ?? {};
    return { top: y, bottom: y + height };
  };
  // The message about the copied address may still be moving, so its lower edge is read again and
  // again, against the upper edge of the first row of keys.
  await expect
    .poll(async () => (await edges('snack_bar')).bottom)
    .toBeLessThanOrEqual((await edges('pin_key_1')).top);
  await app.enterPin(realPin);
  await app.text('Choose a duress PIN').waitFor(); // The longest text.
  expect((await edges('pin_key_0')).bottom).toBeLessThanOrEqual(640);
});
