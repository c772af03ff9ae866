const mostKept = 100;
const dayMs = 86_400_000;
/** For so long a page that says that a payment has failed may ask for another amount. */
const momentMs = 300_000;
/** In characters. A page can send megabytes, and their beginning tells them from others. */
const longestText = 10_000;

/** No token has as many units. */
const unlimited = 2 ** 96;

interface Approval {
  readonly orders: readonly string[];
  readonly coins: readonly string[];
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
  /** What it pays with, and for which site. Empty: that tells nothing. */
  readonly coin?: string;
}

/** What isn't known to pay, and is the same only when all of it is. */
export function otherOrder(text: string): PageOrder {
  const order = text.slice(0, longestText);
  return { kept: [order], sought: [order] };
}

interface PagePayment {
  readonly asset: string;
  readonly amount: bigint | string;
  /** Who gets it, or may take it. */
  readonly payee: string;
  /**
   * - allowance: it lets somebody take as much. The next one takes its place, but what was taken by then has gone.
   * - sale: so does this, once. Its market asks for an allowance before it, which it uses up.
   */
  readonly kind?: 'payment' | 'allowance' | 'sale';
}

/**
 * A page that says that it has got nothing can name another payee the next time, or ask for an allowance in place of a payment:
 * as much of the same for the same site is the same.
 */
export function paymentOrder(
  { address, origin }: { readonly address: string; readonly origin: string },
  { amount, asset, kind = 'payment', payee }: PagePayment,
): PageOrder {
  const to = (party: string) => `${address} ${asset} ${party} ${amount}`;
  // However many names the site has below its own.
  const site = new URL(origin).hostname.split('.').slice(-2).join('.');
  const [paid, allowed] = [to(site), to(`${site}/allowance`)];
  if (/^#?0$/.test(`${amount}`)) {
    return { kept: [], sought: [] }; // It takes an allowance back.
  }
  // Of a collection each is another one. Before a sale many sites ask for all there is, in the name of another contract.
  const isAmount = Number(amount) < unlimited;
  const coin = isAmount ? `${address} ${asset} ${site}` : '';
  const ownAllowance = `${address} ${asset} ${payee} allowance`;
  if (kind === 'allowance') {
    return { kept: [allowed, ownAllowance], sought: [paid, allowed], coin };
  }
  const kept = [to(payee), paid];
  return { kept, sought: [...kept, allowed], usesUp: kind === 'sale' ? ownAllowance : '', coin };
}

/**
 * What people have approved for pages within a day, since the app began. A page may say that nothing has come, and ask once
 * more. Who pays the same each month is told nothing.
 */
export class ApprovedPayments {
  #approvals: readonly Approval[] = [];

  has(order: string): boolean {
    return this.hasLike([{ kept: [], sought: [order] }]);
  }

  hasLike(asked: readonly PageOrder[]): boolean {
    const now = performance.now();
    const isLike = (approval: Approval, { coin = '', sought, usesUp = '' }: PageOrder) => {
      const { at, coins, orders } = approval;
      const isPreparation = usesUp !== '' && orders.includes(usesUp);
      const isJustNow = now - at < momentMs && coin !== '' && coins.includes(coin);
      const isSame = () => orders.some((earlier) => sought.some((order) => isAboutSame(earlier, order)));
      return !isPreparation && (isJustNow || isSame());
    };
    return this.#approvals
      .filter(({ at }) => now - at < dayMs)
      .some((approval) => asked.some((order) => isLike(approval, order)));
  }

  add(order: string): void {
    this.addAll([{ kept: [order], sought: [] }]);
  }

  /** What was approved at once. However many they are, they push out one earlier approval. */
  addAll(approved: readonly PageOrder[]): void {
    const orders = approved.flatMap(({ kept }) => kept);
    const coins = approved.flatMap(({ coin = [] }) => coin);
    this.#approvals = [...this.#approvals, { orders, coins, at: performance.now() }].slice(-mostKept);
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
