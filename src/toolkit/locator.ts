/** Names a service and knows its type. Make it with `token`. */
export interface Token<T, Param = undefined> {
  readonly name: string;
  /** Never there: ties the types to the token. */
  readonly types?: (param: Param) => T;
}

/**
 * Stands beside the service's type, so that users of the service needn't import its class. Each token is an entry
 * of its own; further instances of a type get further tokens:
 *
 *     const walletFactoryToken = token<WalletFactory>('WalletFactory');
 *     const offlineWalletFactoryToken = token<WalletFactory>('WalletFactory offline');
 *     const swapBlocToken = token<SwapBloc, CoinType>('SwapBloc'); // sl.get(swapBlocToken, coin)
 */
export function token<T, Param = undefined>(name: string): Token<T, Param> {
  return { name };
}

type AnyToken = Token<unknown, never>;
type ParamOf<Param> = [Param] extends [undefined]
  ? []
  : undefined extends Param
    ? [param?: Param]
    : [param: Param];

interface Entry {
  get(param: unknown): unknown;
  /** What is there already, without making it. */
  peek(): unknown;
}

export class ServiceLocator {
  readonly #entries = new Map<AnyToken, Entry>();
  readonly #registrars = new Set<() => void>();
  /** The tokens whose instances are being made now, each asked for by the one before. */
  readonly #making: AnyToken[] = [];

  registerSingleton<T>(token: Token<T>, instance: NoInfer<T>): void {
    this.#register(token, { get: () => instance, peek: () => instance });
  }

  /** `create` runs on the first request; one that throws runs again on the next. */
  registerLazySingleton<T>(token: Token<T>, create: () => NoInfer<T>): void {
    let made: { readonly instance: T } | null = null;
    this.#register(token, {
      get: () => {
        made ??= { instance: this.#make(token, create) };
        return made.instance;
      },
      peek: () => made?.instance ?? null,
    });
  }

  /** `create` runs on every request. */
  registerFactory<T, Param>(token: Token<T, Param>, create: (param: Param) => NoInfer<T>): void {
    this.#register(token, {
      get: (param) => this.#make(token, () => create(param as Param)),
      peek: () => null,
    });
  }

  /** Runs what registers the services of a feature, unless it has run. */
  registerOnce(registrar: () => void): void {
    if (!this.#registrars.has(registrar)) {
      this.#registrars.add(registrar);
      registrar();
    }
  }

  isRegistered(token: AnyToken): boolean {
    return this.#entries.has(token);
  }

  get<T, Param>(token: Token<T, Param>, ...[param]: ParamOf<Param>): T {
    const entry = this.#entries.get(token);
    if (!entry) {
      throw new Error(`Not registered: ${this.#chainTo(token)}`);
    }
    return entry.get(param) as T;
  }

  /** The singleton, if somebody has asked for it before. */
  peek<T>(token: Token<T>): T | null {
    return (this.#entries.get(token)?.peek() ?? null) as T | null;
  }

  /** Forgets all registrations. For tests. */
  reset(): void {
    this.#entries.clear();
    this.#registrars.clear();
  }

  #register(token: AnyToken, entry: Entry): void {
    if (this.#entries.has(token)) {
      throw new Error(`Registered twice: ${token.name}`);
    }
    this.#entries.set(token, entry);
  }

  #make<T>(token: AnyToken, create: () => T): T {
    if (this.#making.includes(token)) {
      throw new Error(`Needs itself: ${this.#chainTo(token)}`);
    }
    this.#making.push(token);
    try {
      return create();
    } finally {
      this.#making.pop();
    }
  }

  #chainTo(token: AnyToken): string {
    return [...this.#making, token].map(({ name }) => name).join(' → ');
  }
}

/** The services of this process. */
export const sl = new ServiceLocator();
