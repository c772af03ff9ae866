/*
 * Drives the controller through whole claims with a faked alias service, a real session manager
 * and fake timers. Most of the tests type a name, let the pause run out and read the state that
 * comes of it. Those about registration first go to the confirm step through a shared helper, then
 * choose how the service answers. What somebody reads after leaving is collected apart from the
 * state, so that both can be checked.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AliasBannerStore } from '#/core/aliases/alias_banner_store';
import { AliasCost, AliasRegistration, AliasResolution } from '#/core/aliases/alias_service';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException, RpcException } from '#/core/error/exceptions';
import { BroadcastUncertainException } from '#/core/error/transaction_errors';
import { newPayment as newPaymentOf } from '#/core/payments/testing/new_payment';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { AliasController, rememberedAliasState } from './alias_controller';

const cost = AliasCost.fromReward(10n ** 12n);
/**
 * "Not found" is the good answer here: nobody has the name.
 */
const free = AliasResolution.notFound('Alias not found');
const checkFailed = 'Couldn’t check availability.';
const unclear =
  "The network took too long to respond, so it's unclear whether this transfer went through. Check your activity before sending again.";

/**
 * By default nobody has the name, it has a price, the wallet has no alias and a registration
 * succeeds. Tests replace single answers with the "once" variants, so the next call is back to
 * these.
 */
const aliases = {
  resolveAlias: vi.fn(async (_: string) => free),
  getAliasReward: vi.fn(async (_: string) => cost),
  getMyAliases: vi.fn(async (): Promise<readonly string[]> => []),
  registerAlias: vi.fn(async (_: string) => new AliasRegistration({ txId: 'tx-1' })),
  // Null means that nothing is remembered, so a new controller starts with `detected` false.
  rememberedAliases: () => null,
  unclearAlias: null as string | null,
};
/**
 * One store serves all the tests, so a dismissal for a wallet lasts into those that run after it.
 */
const banners = new AliasBannerStore(new FakePreferences());
let controller: AliasController;
let sessions: WalletSessionManager;
/** What people read who have left. */
let told: string[];
/**
 * Reads `sessions` and `told` when it is called, since both are replaced before each test. The
 * payment belongs to the session that is open at that moment.
 */
const newPayment = () => newPaymentOf(sessions, { told });
beforeEach(() => {
  vi.useFakeTimers();
  aliases.unclearAlias = null;
  sessions = new WalletSessionManager();
  sessions.begin('first', FakeLifecycleWallet.opened(CoinType.zano));
  told = [];
  // The constructor asks for the wallet's aliases at once, which uses up one default answer. A
  // "once" answer that a test sets up is therefore left for its own refresh.
  controller = new AliasController({ aliases, banners, newPayment, walletId: 'first' });
});
// Closing comes first, while the fake timers are still there to cancel a waiting check. The reset
// drops unused "once" answers, and the tests count on the default ones being there afterwards.
afterEach(() => {
  controller.close();
  vi.resetAllMocks();
  vi.useRealTimers();
});

/**
 * As long as the controller waits after typing. The async variant also lets the promises of the
 * check settle, so the verdict is there afterwards.
 */
const pause = () => vi.advanceTimersByTimeAsync(350);

/**
 * Leaves the controller at the confirm step with a priced name. The expectation makes a test fail
 * here, and not later at a registration that was silently skipped.
 */
async function confirm(alias: string): Promise<void> {
  controller.startClaim();
  controller.inputChanged(alias);
  await pause();
  controller.continueToConfirm();
  expect(controller.state.flow).toBe('confirm');
}

test.each([
  ['', 'idle', ''],
  [' @Alice ', 'invalid', 'Aliases under 6 characters are reserved.'],
  ['a'.repeat(26), 'invalid', 'Aliases can be at most 25 characters.'],
  ['alice-7', 'invalid', 'Use lowercase a-z and 0-9 only.'],
])('"%s" is never asked for', async (text, status, message) => {
  controller.inputChanged(text);
  await pause();
  expect(controller.state).toMatchObject({ status, message, cost: null });
  expect(aliases.resolveAlias).not.toHaveBeenCalled();
});

test('only the last name that somebody types is checked, and can be had at its price', async () => {
  controller.startClaim();
  for (const text of ['alice7', ' @Alice77 ']) {
    controller.inputChanged(text);
    // One millisecond short of the pause. The second name arrives before the first is asked for
    // and starts the wait again, so after 698 ms in all the chain has still not been asked.
    await vi.advanceTimersByTimeAsync(349);
  }
  expect(controller.state).toMatchObject({ input: 'alice77', status: 'checking' });
  // Without a verdict and a price there is nothing to confirm, so this has to change nothing.
  controller.continueToConfirm();
  expect(controller.state.flow).toBe('claim');
  await pause();
  expect(aliases.resolveAlias.mock.calls).toEqual([['alice77']]);
  expect(controller.state).toMatchObject({ status: 'available', message: '@alice77 is available', cost });
});

test('an answer about an earlier name changes nothing', async () => {
  // Held back by hand, so that the answer comes after the name has changed. The pause runs out
  // first, so the question is really under way and can't be cancelled with the timer.
  const answer = Promise.withResolvers<AliasResolution>();
  aliases.resolveAlias.mockReturnValueOnce(answer.promise);
  controller.inputChanged('alice7');
  await pause();
  controller.inputChanged('alice-7');
  // If this late answer counted, the status would be "taken" instead of "invalid".
  answer.resolve(AliasResolution.found('ZxAlice'));
  await pause();
  expect(controller.state).toMatchObject({ input: 'alice-7', status: 'invalid' });
});

test('a name that is taken, or that nobody can price, leads nowhere', async () => {
  controller.startClaim();
  aliases.resolveAlias.mockResolvedValueOnce(AliasResolution.found('ZxAlice'));
  controller.inputChanged('alice7');
  await pause();
  expect(controller.state).toMatchObject({ status: 'taken', message: '@alice7 is already taken.' });
  // The name itself is free this time and just its price fails, which must end like a failed
  // lookup, without a cost.
  aliases.getAliasReward.mockRejectedValueOnce(new NetworkException('no route'));
  controller.inputChanged('alice8');
  await pause();
  expect(controller.state).toMatchObject({ status: 'invalid', message: checkFailed, cost: null });
  controller.continueToConfirm();
  expect(controller.state.flow).toBe('claim');
});

test('a name is not free because nobody could look it up', async () => {
  // An unreachable node is an ordinary answer of the service, not an exception, so the controller
  // has to tell it apart from "not found".
  aliases.resolveAlias.mockResolvedValueOnce(AliasResolution.unreachable);
  controller.inputChanged('alice7');
  await pause();
  expect(controller.state).toMatchObject({ status: 'invalid', message: checkFailed });
});

test('a registered alias is the wallet’s own, though the chain does not list it yet', async () => {
  await confirm('alice7');
  const registering = controller.register();
  // The first call has set the flow to "pending" before it returns its promise, so this one finds
  // nothing to confirm and the alias is paid for once.
  void controller.register();
  await registering;
  expect(aliases.registerAlias.mock.calls).toEqual([['alice7']]);
  expect(controller.state).toMatchObject({ flow: 'done', txId: 'tx-1', handle: '@alice7' });
  // The chain answers with an empty list here, and the alias that was just registered has to
  // survive that.
  await controller.refreshMyAlias();
  expect(controller.state).toMatchObject({ aliases: ['alice7'], detected: true });
});

// Upper and lower case don't matter, and the order of the rules does: the first text also contains
// "taken", yet the wallet's own alias is what the owner reads about.
test.each([
  ['this address has already registered an alias, the name is taken', 'You already own an alias.'],
  ['TX_REJECTED', 'Zano allows one alias per wallet.'],
  ['alias exists', '@alice7 is already taken.'],
  ['NOT_ENOUGH_MONEY', 'Not enough unlocked ZANO to cover the alias cost.'],
  ['not enough money that is unlocked', 'Not enough unlocked ZANO to cover the alias cost.'],
  ['The wallet is NOT OPEN any more', 'Wallet is still starting. Try again in a moment.'],
  ['something else', 'Registration failed. Please try again.'],
])('the refusal "%s"', async (text, message) => {
  await confirm('alice7');
  aliases.registerAlias.mockRejectedValueOnce(new RpcException(text));
  await controller.register();
  expect(controller.state).toMatchObject({ flow: 'confirm', message });
  aliases.resolveAlias.mockResolvedValueOnce(AliasResolution.found('ZxAlice'));
  // Going back after a refusal checks the name once more, which is how it turns from available to
  // taken.
  controller.back();
  await pause();
  expect(controller.state).toMatchObject({ flow: 'claim', status: 'taken' });
});

test('an alias that may be paid for is not offered again, by the banner neither', async () => {
  // Sets `detected` to true first, so that the false further down is the work of the failed
  // registration.
  await controller.refreshMyAlias();
  await confirm('alice7');
  aliases.registerAlias.mockRejectedValueOnce(new BroadcastUncertainException('no answer'));
  aliases.unclearAlias = 'alice7';
  await controller.register();
  expect(controller.state).toMatchObject({ flow: 'unclear', message: unclear, detected: false });
  // The flow is "unclear" now, not "confirm", so a second order doesn't reach the service.
  await controller.register();
  expect(aliases.registerAlias).toHaveBeenCalledTimes(1);

  controller.done();
  // The list is still empty, and the unclear alias alone keeps `detected` false.
  await controller.refreshMyAlias();
  controller.startClaim();
  expect(controller.state).toMatchObject({ flow: 'unclear', input: 'alice7', message: unclear });
  expect(controller.state.detected).toBe(false);
});

test.each([
  ['@alice7 is yours!', () => Promise.resolve(new AliasRegistration({ txId: 'tx-1' }))],
  ['@alice7 is already taken.', () => Promise.reject(new RpcException('taken'))],
  [unclear, () => Promise.reject(new BroadcastUncertainException('no answer'))],
])('who closes the page meanwhile reads "%s", and the next claim begins anew', async (sentence, answer) => {
  await confirm('alice7');
  // Keeps the registration under way until the page has been left and another claim has begun.
  const held = Promise.withResolvers<void>();
  aliases.registerAlias.mockImplementationOnce(() => held.promise.then(answer));
  const registering = controller.register();
  await pause();
  controller.done();
  controller.startClaim();
  held.resolve();
  // The result belongs to the first payment, which was left. It is told once and must not touch
  // the second claim: no alias, no transaction and no message may appear there.
  await registering;
  expect(told).toEqual([sentence]);
  expect(controller.state).toMatchObject({ flow: 'claim', message: '', aliases: [], txId: null });
});

test('what was reviewed for one wallet is never bought for the next', async () => {
  await confirm('alice7');
  // The payment was made for the first wallet's session, so it must not spend from the second,
  // although the controller is still at the confirm step.
  sessions.begin('second', FakeLifecycleWallet.opened(CoinType.zano));
  await controller.register();
  expect(aliases.registerAlias).not.toHaveBeenCalled();
});

test('an unreachable chain leaves the known aliases, and the banner away', async () => {
  aliases.getMyAliases.mockResolvedValueOnce(['alice7', 'bobby1']);
  await controller.refreshMyAlias();
  // Not a network error on purpose: whatever is thrown has to end the same way.
  aliases.getMyAliases.mockRejectedValueOnce(new TypeError('a reply of another form'));
  await controller.refreshMyAlias();
  expect(controller.state).toMatchObject({ aliases: ['alice7', 'bobby1'], detected: false });
});

test('what is remembered counts until the chain answers', () => {
  const isOffered = (remembered: readonly string[] | null) => {
    const parts = { aliases: { rememberedAliases: () => remembered }, banners, walletId: 'second' };
    return rememberedAliasState(parts).isOffered;
  };
  // An empty list says that the wallet is known to have none, so one is offered. Null says that
  // nobody knows, so none is.
  expect([[], ['alice7'], null].map(isOffered)).toEqual([true, false, false]);
});

test('a dismissed banner stays away from its wallet', async () => {
  await controller.dismissBanner();
  const isDismissed = (walletId: string | null) => {
    // A new controller over the same store shows that the dismissal is kept outside the state, by
    // wallet. Without a wallet there is nothing to look up.
    const next = new AliasController({ aliases, banners, newPayment, walletId });
    next.close();
    return next.state.bannerDismissed;
  };
  expect(['first', 'second', null].map(isDismissed)).toEqual([true, false, false]);
});
