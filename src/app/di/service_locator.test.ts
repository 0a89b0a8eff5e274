/*
 * Checks the registry's rules on a small class: which registration wins, how long a value is kept,
 * and what happens when making one fails. Each test builds its own locator, so nothing reaches the
 * shared one.
 */
import { expect, test } from 'vitest';
import { ServiceLocator } from './service_locator';

/**
 * The name tells which registration made the object.
 */
class Clock {
  constructor(readonly name = '') {}
}

test('the first registration stays unless the next one overrides it', () => {
  const locator = new ServiceLocator();
  locator.registerLazySingleton(Clock, () => new Clock('first'));
  locator.registerLazySingleton(Clock, () => new Clock('second'));
  expect(locator.resolve(Clock).name).toBe('first');
  expect(locator.resolve(Clock)).toBe(locator.resolve(Clock));
  // 'first' has been made and kept by now; overriding drops the kept value together with its
  // function.
  locator.registerLazySingleton(Clock, () => new Clock('third'), true);
  expect(locator.resolve(Clock).name).toBe('third');
  const own = new Clock();
  locator.registerInstance(Clock, own);
  expect(locator.resolve(Clock)).toBe(own);
});

test('a factory makes a new one each time, and a failed one is tried again', () => {
  const locator = new ServiceLocator();
  locator.registerFactory(Clock, () => new Clock());
  expect(locator.resolve(Clock)).not.toBe(locator.resolve(Clock));
  let tries = 0;
  // Needs the override, or the factory registered above would stay.
  locator.registerLazySingleton(
    Clock,
    () => {
      // Nothing is kept when making fails: the first resolve throws, and the second calls the
      // function again and gets a clock.
      if (++tries === 1) throw new Error('not yet');
      return new Clock();
    },
    true,
  );
  expect(() => locator.resolve(Clock)).toThrow('not yet');
  expect(locator.resolve(Clock)).toBeInstanceOf(Clock);
});

test('an unknown service is named in the failure', () => {
  expect(() => new ServiceLocator().resolve(Clock)).toThrow('Service Clock is not registered.');
});
