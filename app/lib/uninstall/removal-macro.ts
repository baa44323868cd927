/** The program's code as a single file, next to the executable. */
const ARCHIVE = 'resources/app.pack';
const SAFE_PATH = /^[A-Za-z0-9 _./-]+$/;
const HOLDING = '$PLUGINSDIR\\vsp-owned-old';

/**
 * Writes macros for the Windows installer that move aside, put back or delete the files of a package, and never touch
 * others in the same folder.
 */
export function removalMacro(packaged: readonly string[]): string {
  const files = [...new Set(packaged)].sort();
  if (!files.includes('Vesperun.exe') || !files.includes(ARCHIVE)) throw new Error('Expected Vesperun package files');
  if (!files.every(isSafe)) throw new Error('Unsafe packaged file path');
  return [
    '; Generated only from actual package files.',
    '!macro VSPRestoreOwnedFiles ID',
    'Push $0',
    ...files.flatMap(restoreFile),
    'Pop $0',
    '!macroend',
    '!macro VSPRemoveOwnedFiles',
    'Push $0',
    ...files.flatMap((file, index) => guarded(`file_${index}`, foldersOf(file), removeFile(file))),
    ...foldersInside(files).flatMap((folder, index) =>
      guarded(`folder_${index}`, [...foldersOf(folder), folder], [`RMDir "${installed(folder)}"`]),
    ),
    'RMDir "$INSTDIR"',
    'Goto vsp_done',
    'vsp_busy:',
    '!insertmacro VSPRestoreOwnedFiles busy',
    sayToClose('คืนไฟล์เดิมให้แล้ว', 'Close Vesperun and retry. Previous Client files were restored.'),
    'Abort',
    'vsp_done:',
    'Pop $0',
    '!macroend',
    '',
  ].join('\n');
}

/** In Thai first, then in English, as the installer doesn't know the player's language. */
const sayToClose = (why: string, english: string): string =>
  `MessageBox MB_OK|MB_ICONSTOP "${why} ปิด Vesperun แล้วลองอีกครั้ง$\\r$\\n$\\r$\\n${english}" /SD IDOK`;

const isSafe = (path: string): boolean =>
  SAFE_PATH.test(path) && path.split('/').every((part) => part && part !== '.' && part !== '..');

const windows = (path: string): string => path.replaceAll('/', '\\');
const installed = (path: string): string => `$INSTDIR\\${windows(path)}`;
const held = (path: string): string => `${HOLDING}\\${windows(path)}`;

/** All folders above a file, outermost first. */
const foldersOf = (path: string): string[] =>
  path
    .split('/')
    .slice(0, -1)
    .map((_, at, parts) => parts.slice(0, at + 1).join('/'));

/** Deepest folders first, so that each is empty when it is removed. */
function foldersInside(files: readonly string[]): string[] {
  const depth = (folder: string): number => folder.split('/').length;
  return [...new Set(files.flatMap(foldersOf))]
    .sort()
    .reverse()
    .sort((a, b) => depth(b) - depth(a));
}

function restoreFile(file: string, index: number): string[] {
  const done = `vsp_restored_\${ID}_${index}`;
  const parent = foldersOf(file).at(-1);
  return [
    `IfFileExists "${held(file)}" 0 ${done}`,
    ...(parent ? [`CreateDirectory "${installed(parent)}"`] : []),
    `Rename "${held(file)}" "${installed(file)}"`,
    `${done}:`,
  ];
}

/** Skips the lines if a folder of the path is a link, or can't be read, as then all attribute bits are set. */
function guarded(name: string, folders: readonly string[], lines: readonly string[]): string[] {
  const skip = `vsp_skip_${name}`;
  return [
    ...['$INSTDIR', ...folders.map(installed)].flatMap((folder) => [
      `System::Call 'kernel32::GetFileAttributesW(w "${folder}") i.r0'`,
      'IntOp $0 $0 & 0x400',
      `IntCmp $0 0 0 ${skip} ${skip}`,
    ]),
    ...lines,
    `${skip}:`,
  ];
}

function removeFile(file: string): string[] {
  const parent = foldersOf(file).at(-1);
  return [
    `\${If} \${FileExists} "${installed(file)}"`,
    // A folder with this name belongs to the player.
    `\${AndIfNot} \${FileExists} "${installed(file)}\\*.*"`,
    '${If} ${isUpdated}',
    `CreateDirectory "${parent ? held(parent) : HOLDING}"`,
    'ClearErrors',
    `Rename "${installed(file)}" "${held(file)}"`,
    // One label for all files: repeating its code for each would slow makensis down by minutes.
    'IfErrors vsp_busy',
    '${Else}',
    'ClearErrors',
    `Delete "${installed(file)}"`,
    '${If} ${Errors}',
    sayToClose('ไฟล์ของเกมกำลังถูกใช้อยู่', 'A Client file is busy. Close Vesperun and retry.'),
    'Abort',
    '${EndIf}',
    '${EndIf}',
    '${EndIf}',
  ];
}
