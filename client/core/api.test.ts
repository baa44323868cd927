/*
 * Checks what players read when a request fails: `api` must throw the server's own words or one
 * fallback, and `messageOf` must put that fallback in place of browsers' own messages.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { api, messageOf } from './api.ts';

afterEach(() => vi.unstubAllGlobals());

test.each([
  [400, '{"error":"ชื่อนี้มีผู้ใช้แล้ว"}', 'ชื่อนี้มีผู้ใช้แล้ว'],
  [502, '<html><body>Bad gateway</body></html>', 'เชื่อมต่อไม่สำเร็จ'],
  [500, '{}', 'เชื่อมต่อไม่สำเร็จ'],
])('a refusal with status %i and %s reads %s', async (status, body, message) => {
  // The stub ignores the path, so status and body alone decide the message.
  vi.stubGlobal('fetch', async () => new Response(body, { status }));
  await expect(api('/api/auth/login')).rejects.toThrow(message);
});

test.each([
  new TypeError('Failed to fetch'),
  new TypeError('Load failed'),
  new TypeError('NetworkError when attempting to fetch resource.'),
  new DOMException('signal timed out', 'TimeoutError'),
])('players never read the browser’s own "$message"', (error) => {
  expect(messageOf(error)).toBe('เชื่อมต่อไม่สำเร็จ');
});
