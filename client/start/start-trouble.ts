/** Advice if the device prevents the game from starting; nothing if the connection does. */
export function startTrouble(error: unknown): string | undefined {
  const { name, message } = error as Error;
  if (name === 'QuotaExceededError') return 'พื้นที่เก็บข้อมูลในเครื่องเต็ม ลบไฟล์ที่ไม่ใช้แล้วลองอีกครั้ง';
  // Either the device's clock is wrong, or the release's signature is too old. The page can't tell which.
  if (/^Patch (channel )?expired/.test(message)) {
    return 'วันที่ของเครื่องนี้อาจไม่ตรง ตั้งวันที่ให้ถูกต้องแล้วลองอีกครั้ง ถ้าตรงอยู่แล้ว เกมกำลังรออัปเดต กลับมาลองใหม่ภายหลัง';
  }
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
