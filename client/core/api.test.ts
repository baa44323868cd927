import { afterEach, expect, test, vi } from 'vitest';
import { api } from './api.ts';

afterEach(() => vi.unstubAllGlobals());

test.each([
  [400, '{"error":"ชื่อนี้มีผู้ใช้แล้ว"}', 'ชื่อนี้มีผู้ใช้แล้ว'],
  [502, '<html><body>Bad gateway</body></html>', 'เชื่อมต่อไม่สำเร็จ'],
  [500, '{}', 'เชื่อมต่อไม่สำเร็จ'],
])('a refusal with status %i and %s reads %s', async (status, body, message) => {
  vi.stubGlobal('fetch', async () => new Response(body, { status }));
  await expect(api('/api/auth/login')).rejects.toThrow(message);
});
