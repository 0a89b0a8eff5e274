/*
 * Checks the form of new identifiers and request ids, that a comparison ignores case and copes
 * with null, and that a malformed text throws.
 */
import { expect, it } from 'vitest';
import { Guid, GuidError, newRequestId } from './guid';

it('makes and compares identifiers', () => {
  const guid = Guid.newGuid();
  expect(String(guid)).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[0-9a-f]{4}-[0-9a-f]{12}$/);
  expect([guid.equals(String(guid).toUpperCase()), guid.equals(null), guid.equals(new Guid())]).toEqual([
    true,
    false,
    false,
  ]);
  expect(String(new Guid(''))).toBe('00000000-0000-0000-0000-000000000000');
  expect(() => new Guid('7')).toThrow(GuidError);
  expect(newRequestId()).toMatch(/^[0-9a-f]{16}$/);
});
