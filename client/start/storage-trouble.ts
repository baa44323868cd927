/** What the player can do where this device keeps no files for the game; nothing when it is the connection that fails. */
export function storageTrouble(error: unknown): string | undefined {
  const { name, message } = error as Error;
  if (name === 'QuotaExceededError') return 'พื้นที่เก็บข้อมูลในเครื่องเต็ม ลบไฟล์ที่ไม่ใช้แล้วลองอีกครั้ง';
  if (message !== 'Patch cache unavailable' && !isRefused()) return undefined;
  return 'เบราว์เซอร์ไม่ให้เว็บไซต์นี้เก็บข้อมูล อนุญาตคุกกี้และข้อมูลเว็บไซต์ แล้วลองอีกครั้ง';
}

function isRefused(): boolean {
  try {
    return !localStorage;
  } catch {
    return true;
  }
}
