/** Loads a sprite sheet, in a worker or on the page. Its address has a digest, so any stored copy is good. */
export async function loadSheet(address: string, signal?: AbortSignal): Promise<ImageBitmap> {
  const reply = await fetch(address, { cache: 'force-cache', signal: signal ?? null });
  if (!reply.ok) throw new Error('โหลดแผ่นภาพไม่สำเร็จ');
  return createImageBitmap(await reply.blob());
}
