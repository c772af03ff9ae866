import type { Cancel } from '#/toolkit/cancel';
import { callText } from './call_text';

const mostKept = 100;
const dayMs = 86_400_000;
/** For so long a page that says that a payment has failed may ask for another amount, or another coin. */
const momentMs = 300_000;
/** In characters. A page can send megabytes, and their beginning tells them from others. */
const longestText = 10_000;

/** No token has as many units. */
const unlimited = 2 ** 96;

interface Coin {
  /** Together with whose it is. */
  readonly site: string;
  readonly asset: string;
}

interface Approval {
  readonly orders: readonly string[];
  readonly coins: readonly (Coin & { readonly isPayment: boolean })[];
  readonly at: number;
}

/** What a page asks for. Each text tells it from others in another way; an empty one is like no other. */
export interface PageOrder {
  /** Under which it is found later. */
  readonly kept: readonly string[];
  /** Under which an earlier one is found that did about the same. */
  readonly sought: readonly string[];
  /** What is kept under this has only prepared it. */
  readonly usesUp?: string;
  /** What it pays with, or by which call, and for which site. Null: that tells nothing. */
  readonly coin?: Coin | null;
  /** Nothing comes for it: nobody does that all day. */
  readonly isPayment?: boolean;
}

/** What isn't known to pay, and is the same only when all of it is. */
export function otherOrder(text: string): PageOrder {
  const order = text.slice(0, longestText);
  return { kept: [order], sought: [order] };
}

interface Asker {
  readonly address: string;
  readonly origin: string;
}

/** However many names the site has below its own. */
function siteIn(origin: string): string {
  return new URL(origin).hostname.split('.').slice(-2).join('.');
}

/**
 * What may pay without saying so, such as by tokens that were allowed before. Pages build anew the amount and the number of an
 * order. So the same action is the same a moment later, whatever its details are. A payment after it is another thing: many
 * sites have people sign in first.
 */
export function actionOrder({ address, origin }: Asker, action: string, details: string): PageOrder {
  const coin = { site: `${address} ${siteIn(origin)}/actions`, asset: action.slice(0, longestText) };
  return { ...otherOrder(`${address} ${action} ${details}`), coin };
}

/** A call without coins. */
export function callOrder(asker: Asker, contract: string, data: string): PageOrder {
  const [selector, ...words] = callText(data).split(' ');
  return actionOrder(asker, `${contract} ${selector}`, words.join(' '));
}

interface PagePayment {
  readonly asset: string;
  readonly amount: bigint | string;
  /** Who gets it, or may take it. */
  readonly payee: string;
  /**
   * - allowance: it lets somebody take as much. The next one takes its place, but what was taken by then has gone.
   * - sale: so does this, once. Its market asks for an allowance before it, which it uses up.
   * - trade: something comes for it at once. People do that several times a day, also within minutes.
   * - call: a contract takes it, and nobody can tell what comes for it.
   */
  readonly kind?: 'payment' | 'allowance' | 'sale' | 'trade' | 'call';
}

/**
 * A page that says that it has got nothing can name another payee the next time, or ask for an allowance in place of a payment:
 * as much of the same for the same site is the same.
 */
export function paymentOrder(
  { address, origin }: Asker,
  { amount, asset, kind = 'payment', payee }: PagePayment,
): PageOrder {
  const to = (party: string) => `${address} ${asset} ${party} ${amount}`;
  const site = siteIn(origin);
  const [paid, allowed] = [to(site), to(`${site}/allowance`)];
  if (/^#?0$/.test(`${amount}`)) {
    return { kept: [], sought: [] }; // It takes an allowance back.
  }
  // Of a collection each is another one. Before a sale many sites ask for all there is, in the name of another contract.
  const isAmount = Number(amount) < unlimited;
  const coin = isAmount && kind !== 'trade' ? { site: `${address} ${site}`, asset } : null;
  const ownAllowance = `${address} ${asset} ${payee} allowance`;
  if (kind === 'allowance') {
    return { kept: [allowed, ownAllowance], sought: [paid, allowed], coin };
  }
  const kept = [to(payee), paid];
  const usesUp = kind === 'sale' ? ownAllowance : '';
  return { kept, sought: [...kept, allowed], usesUp, coin, isPayment: kind === 'payment' };
}

/**
 * What people have approved for pages within a day, since the app began. A page may say that nothing has come, and ask once
 * more. Who pays the same each month is told nothing.
 */
export class ApprovedPayments {
  #approvals: readonly Approval[] = [];

  hasLike(asked: readonly PageOrder[]): boolean {
    const now = performance.now();
    const isJustNow = ({ at }: Approval) => now - at < momentMs;
    const isLike = (approval: Approval, { coin, isPayment, sought, usesUp = '' }: PageOrder) => {
      const { coins, orders } = approval;
      const isPreparation = usesUp !== '' && orders.includes(usesUp);
      // Who pays a second time because the first one has failed can be asked for another coin.
      const isForSame = (earlier: Approval['coins'][number]) =>
        earlier.site === coin?.site && (earlier.asset === coin.asset || earlier.isPayment || isPayment);
      const isAgain = isJustNow(approval) && coins.some(isForSame);
      const isSame = () => orders.some((earlier) => sought.some((order) => isAboutSame(earlier, order)));
      return !isPreparation && (isAgain || isSame());
    };
    const ofToday = this.#approvals.filter(({ at }) => now - at < dayMs);
    return asked.some((order) => {
      const alike = ofToday.filter((approval) => isLike(approval, order));
      // Whoever has wanted two is told of a third one only when it could be the second again. Payments are told each time.
      return alike.length === 1 || alike.some((approval) => order.isPayment || isJustNow(approval));
    });
  }

  /** What was approved at once. However many they are, they push out one earlier approval. Gives the way to take it back. */
  addAll(approved: readonly PageOrder[]): Cancel {
    const orders = approved.flatMap(({ kept }) => kept);
    const coins = approved.flatMap(({ coin, isPayment = false }) => (coin ? { ...coin, isPayment } : []));
    const approval = { orders, coins, at: performance.now() };
    this.#approvals = [...this.#approvals, approval].slice(-mostKept);
    return () => {
      this.#approvals = this.#approvals.filter((one) => one !== approval);
    };
  }
}

/** Prices and deadlines move between two tries: a number that differs by a tenth is the same. */
function isAboutSame(one: string, other: string): boolean {
  const [words, others] = [one.split(' '), other.split(' ')];
  const isSameLength = words.length === others.length;
  return one !== '' && isSameLength && words.every((word, place) => isAbout(word, others[place]));
}

function isAbout(word: string, other = ''): boolean {
  const areNumbers = [word, other].every((text) => /^\d+$/.test(text));
  const [one, two] = [Number(word), Number(other)];
  return word === other || (areNumbers && Math.abs(one - two) <= Math.max(one, two) / 10);
}
