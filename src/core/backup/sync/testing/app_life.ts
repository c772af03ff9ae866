const never = new Promise<never>(() => {});

/** One run of the app. After its end no call that it makes has an effect, or an answer. */
export class AppLife {
  readonly #end = Promise.withResolvers<void>();
  #callsLeft = Number.POSITIVE_INFINITY;

  endAfter(calls: number): Promise<void> {
    this.#callsLeft = calls;
    return this.#end.promise;
  }

  /** The same service, for as long as the app runs. */
  guard<T extends object>(service: T): T {
    return new Proxy(service, {
      get: (target, name) => {
        const member: unknown = Reflect.get(target, name, target);
        return typeof member === 'function'
          ? (...values: unknown[]) => this.#call(() => member.apply(target, values))
          : member;
      },
    });
  }

  #call(call: () => unknown): unknown {
    if (this.#callsLeft > 0) {
      this.#callsLeft -= 1;
      return call();
    }
    this.#end.resolve();
    return never;
  }
}
