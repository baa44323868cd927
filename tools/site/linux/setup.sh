#!/bin/sh
# Installs Vesperun @VERSION@ for the current user and opens it. Like the program, it runs on Node.js.
# Program @PROGRAM@
for name in node nodejs; do
  node=$(command -v $name) || continue
  "$node" -e 'process.exit(+(parseInt(process.versions.node) < 20))' || continue
  exec "$node" --input-type=module - "$node" "$0" "$@" <<'END'
@INSTALL@
END
done

english='Vesperun needs Node.js 20 or newer. Install it from https://nodejs.org, then open this file again.'
text="Vesperun ต้องใช้ Node.js 20 ขึ้นไป ติดตั้งจาก https://nodejs.org แล้วเปิดไฟล์นี้อีกครั้ง

$english"
echo "$text" >&2
if [ -z "$DISPLAY$WAYLAND_DISPLAY" ]; then exit 1; fi
if command -v zenity; then
  zenity --error --title=Vesperun --no-markup --text="$text"
elif command -v kdialog; then
  kdialog --title Vesperun --error "$text"
elif command -v xmessage; then
  # It knows no Thai letters.
  xmessage -center "$english"
fi >/dev/null 2>&1
exit 1
