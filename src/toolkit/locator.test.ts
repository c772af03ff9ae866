/*
 * Runs `ServiceLocator` through its kinds of registration: what is made when, how often, and which
 * errors follow from mistakes. Each test has a locator of its own, while the tokens `a` and `b`
 * are shared: they hold only a name, and what is made for them stays in the locator. Two calls are
 * there for the type checker, which has to reject them.
 */
import { expect, test, vi } from 'vitest';
import { ServiceLocator, token } from './locator';

interface Service {
  readonly label: string;
}

const a = token<Service>('A');
const b = token<Service>('B');

test('a lazy singleton is made on the first request, once, and again only when that failed', () => {
  const sl = new ServiceLocator();
  const create = vi
    .fn<() => Service>()
    .mockImplementationOnce(() => {
      throw new Error('no keyring');
    })
    .mockImplementation(() => ({ label: 'a' }));
  sl.registerLazySingleton(a, create);
  expect(sl.isRegistered(a)).toBe(true);
  expect(create).not.toHaveBeenCalled();

  expect(() => sl.get(a)).toThrow('no keyring');
  // The first of these two calls is the second run of `create`. Its object is kept, so the other
  // call returns it without a third run.
  expect(sl.get(a)).toBe(sl.get(a));
  expect(create).toHaveBeenCalledTimes(2);
});

test('factories make a new object each time, from a parameter where they take one', () => {
  const sl = new ServiceLocator();
  const perId = token<Service, string>('Per id');
  const optional = token<Service, string | undefined>('Optional');
  sl.registerFactory(a, () => ({ label: 'a' }));
  sl.registerFactory(perId, (id) => ({ label: id }));
  sl.registerFactory(optional, (id = 'zano') => ({ label: id }));
  expect(sl.get(a)).not.toBe(sl.get(a));
  expect(sl.get(perId, 'x').label).toBe('x');
  // Without an argument `create` gets undefined, which brings in its default.
  expect(sl.get(optional).label).toBe('zano');
  // @ts-expect-error the parameter is part of the token's type
  sl.get(perId);
});

test('tokens of one name and type are instances of their own', () => {
  const sl = new ServiceLocator();
  const other = token<Service>('A');
  const service: Service = { label: 'default' };
  sl.registerSingleton(a, service);
  // @ts-expect-error the service must be all that the token promises
  sl.registerSingleton(token<Service & { close(): void }>('A'), service);
  // Entries are found by the token object and not by its name, so what is registered for `a`
  // doesn't count for `other`.
  expect(sl.isRegistered(other)).toBe(false);
  sl.registerSingleton(other, { label: 'offline' });
  expect(sl.get(a).label).toBe('default');
  expect(sl.get(other).label).toBe('offline');
});

test('mistakes in the registrations name the tokens that lead to them', () => {
  const sl = new ServiceLocator();
  const c = token<Service>('C');
  sl.registerLazySingleton(a, () => sl.get(b));
  sl.registerFactory(b, () => sl.get(a));
  sl.registerFactory(c, () => sl.get(token<Service>('D')));
  expect(() => sl.get(a)).toThrow('Needs itself: A → B → A');
  // The failed request before this one has taken A and B off the chain again; otherwise it would
  // read A → B → C → D.
  expect(() => sl.get(c)).toThrow('Not registered: C → D');
  expect(() => sl.registerSingleton(a, { label: 'a' })).toThrow('Registered twice: A');

  sl.reset();
  expect(() => sl.get(a)).toThrow('Not registered: A');
  sl.registerSingleton(a, { label: 'again' });
  expect(sl.get(a).label).toBe('again');
});
