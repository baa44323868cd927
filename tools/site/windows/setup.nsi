; Installs Vesperun for the current user, or replaces the version that is there. Each release lies in a folder of its
; own, and the file "current" names the one that Vesperun.exe runs. So a new one is whole before anything is replaced,
; and every replacement is a single step: whenever this ends, there is a program that starts.
; The build says where the PACKAGE lies, its VERSION and size in KILOBYTES, and with OWNED which files are ours.
Unicode true
Target amd64-unicode
; Each file is packed by itself, and without dates: what two releases share is the same in both installers.
SetCompressor lzma
SetDateSave off

!include LogicLib.nsh
!include FileFunc.nsh

!define UNINSTALL_KEY "Software\Microsoft\Windows\CurrentVersion\Uninstall\Vesperun"
!define PROTOCOL_KEY "Software\Classes\vesperun"
!define isUpdated '$Updated == 1'
!define GAP "$\r$\n$\r$\n"
!define CLOSE_FIRST "ปิด Vesperun แล้วลองอีกครั้ง${GAP}Close Vesperun and retry."
!define LEFT_OVER "ลบโฟลเดอร์ต่อไปนี้ไม่หมด คุณลบเองได้${GAP}These folders could not be removed entirely. You can delete them yourself."

Name "Vesperun"
BrandingText "Vesperun ${VERSION}"
Icon "${ICON}"
UninstallIcon "${ICON}"
OutFile "${OUTPUT}"
InstallDir "$LOCALAPPDATA\Programs\Vesperun"
InstallDirRegKey HKCU "Software\Vesperun" "Folder"
RequestExecutionLevel user
ManifestSupportedOS all
ManifestDPIAware true
ShowInstDetails nevershow
ShowUninstDetails nevershow
AutoCloseWindow true

Page instfiles
UninstPage uninstConfirm
UninstPage instfiles

LoadLanguageFile "${NSISDIR}\Contrib\Language files\English.nlf"
LoadLanguageFile "${NSISDIR}\Contrib\Language files\Thai.nlf"

; The program updates itself with: /S /currentuser --updated --force-run
Var Updated
Var ForceRun
; An uninstaller is started with --release to remove the one release that it lies in.
Var OneRelease
; The folder of the release that stays.
Var Release
; What could not be removed.
Var Left

!include "${OWNED}"

!macro readSwitch NAME VARIABLE
  StrCpy ${VARIABLE} 0
  ClearErrors
  ${GetOptions} $R0 "${NAME}" $R1
  ${IfNot} ${Errors}
    StrCpy ${VARIABLE} 1
  ${EndIf}
!macroend

!macro readSwitches
  ${GetParameters} $R0
  !insertmacro readSwitch "--updated" $Updated
  !insertmacro readSwitch "--force-run" $ForceRun
  !insertmacro readSwitch "--release" $OneRelease
!macroend

Function .onInit
  !insertmacro readSwitches
FunctionEnd

Function un.onInit
  !insertmacro readSwitches
FunctionEnd

; A second one waits until the first has ended, in whatever way.
!macro oneAtATime
  System::Call 'kernel32::CreateMutexW(p 0, i 0, w "Vesperun setup") p .R0'
  System::Call 'kernel32::WaitForSingleObject(p R0, i -1)'
!macroend

; Sets the error flag while the program runs: it can't be written to then.
!macro findRunning
  ClearErrors
  FileOpen $R1 "$INSTDIR\Vesperun.exe" a
  ${IfNot} ${Errors}
    FileClose $R1
  ${EndIf}
!macroend

; The program that started this installer takes a moment to close; a player who started it is told at once.
Function waitForProgram
  StrCpy $R2 60
  ${IfNot} ${Silent}
    StrCpy $R2 4
  ${EndIf}
  ${DoWhile} ${FileExists} "$INSTDIR\Vesperun.exe"
    StrCpy $R0 0
    ${Do}
      !insertmacro findRunning
      ${IfNot} ${Errors}
        Return
      ${EndIf}
      Sleep 500
      IntOp $R0 $R0 + 1
    ${LoopUntil} $R0 > $R2
    MessageBox MB_RETRYCANCEL|MB_ICONSTOP "${CLOSE_FIRST}" /SD IDCANCEL IDRETRY again
    Abort
    again:
  ${Loop}
FunctionEnd

; Has the file $R1 written to the disk itself: after a power cut, one that was not is there and holds nothing.
Function flush
  FileOpen $R1 "$R1" a
  System::Call 'kernel32::FlushFileBuffers(p R1)'
  FileClose $R1
FunctionEnd

!macro flushFolder FOLDER
  FindFirst $R2 $R3 "${FOLDER}\*"
  ${DoUntil} $R3 == ""
    ${IfNot} ${FileExists} "${FOLDER}\$R3\*.*"
      StrCpy $R1 "${FOLDER}\$R3"
      Call flush
    ${EndIf}
    FindNext $R2 $R3
  ${Loop}
  FindClose $R2
!macroend

; Puts the new file of this name in the place of the old one. A scanner may be looking at either.
!macro replace NAME
  StrCpy $R0 "${NAME}"
  Call replaceFile
!macroend

Function replaceFile
  StrCpy $R1 "$INSTDIR\$R0.new"
  Call flush
  StrCpy $R1 0
  ${Do}
    System::Call 'kernel32::MoveFileExW(w "$INSTDIR\$R0.new", w "$INSTDIR\$R0", i 9) i .R2'
    ${If} $R2 != 0
      Return
    ${EndIf}
    Sleep 250
    IntOp $R1 $R1 + 1
  ${LoopUntil} $R1 > 20
  Abort
FunctionEnd

; Removes every release but one. Each knows which files are its own, and leaves all others.
!macro removeReleases UN HOW
  Function ${UN}removeReleases
    InitPluginsDir
    FindFirst $R2 $R3 "$INSTDIR\releases\*"
    ${DoUntil} $R3 == ""
      ${If} $R3 != $Release
      ${AndIf} $R3 != "."
      ${AndIf} $R3 != ".."
        Call ${UN}removeRelease
      ${EndIf}
      FindNext $R2 $R3
    ${Loop}
    FindClose $R2
  FunctionEnd

  Function ${UN}removeRelease
    StrCpy $R4 "$INSTDIR\releases\$R3"
    ${If} ${FileExists} "$R4\Uninstall.exe"
      ; From there it can be removed as well.
      CopyFiles /SILENT "$R4\Uninstall.exe" "$PLUGINSDIR\Uninstall.exe"
      ClearErrors
      ExecWait '"$PLUGINSDIR\Uninstall.exe" /S --release ${HOW} _?=$R4' $R5
      ${If} ${Errors}
      ${OrIf} $R5 != 0
        StrCpy $Left "$Left$\r$\n$R4"
        Return
      ${EndIf}
      Delete "$R4\Uninstall.exe"
    ${EndIf}
    RMDir "$R4"
  FunctionEnd
!macroend
!insertmacro removeReleases "" "--updated"
!insertmacro removeReleases "un." ""

; The names of a package's files tell a player nothing.
!macro showOnlyName
  SetDetailsPrint textonly
  DetailPrint "Vesperun ${VERSION}"
  SetDetailsPrint none
!macroend

Section
  !insertmacro showOnlyName
  !insertmacro oneAtATime
  StrCpy $R0 0
  ${Do}
    IntOp $R0 $R0 + 1
    StrCpy $Release "${VERSION}.$R0"
  ${LoopWhile} ${FileExists} "$INSTDIR\releases\$Release\*.*"

  ; Everything is written where it stays: files that are moved out of another folder keep the rights of that one.
  SetOutPath "$INSTDIR\releases\$Release"
  ClearErrors
  WriteUninstaller "$INSTDIR\releases\$Release\Uninstall.exe"
  File /r /x Vesperun.exe "${PACKAGE}/*"
  WriteUninstaller "$INSTDIR\Uninstall.exe.new"
  File "/oname=$INSTDIR\Vesperun.exe.new" "${PACKAGE}/Vesperun.exe"
  FileOpen $R0 "$INSTDIR\current.new" w
  FileWrite $R0 "$Release"
  FileClose $R0
  ${If} ${Errors}
    Abort
  ${EndIf}
  ; Without these it doesn't start. Of the rest it can do without what is damaged.
  !insertmacro flushFolder "$INSTDIR\releases\$Release"
  !insertmacro flushFolder "$INSTDIR\releases\$Release\launcher"
  !insertmacro flushFolder "$INSTDIR\releases\$Release\resources"
  ; What starts from here lies in no folder that has to go.
  SetOutPath "$PROFILE"
  Call waitForProgram

  ; Up to 0.8.1 a release lay beside the executable, together with the one uninstaller that knows its files.
  ${If} ${FileExists} "$INSTDIR\resources\app.pack"
  ${AndIfNot} ${FileExists} "$INSTDIR\releases\old\Uninstall.exe"
    CreateDirectory "$INSTDIR\releases\old"
    CopyFiles /SILENT "$INSTDIR\Uninstall.exe" "$INSTDIR\releases\old\Uninstall.exe"
  ${EndIf}
  ; Each new executable also runs the release before it, and the switch comes last.
  !insertmacro replace "Vesperun.exe"
  !insertmacro replace "Uninstall.exe"
  !insertmacro replace "current"
  ${If} ${FileExists} "$INSTDIR\resources\app.pack"
    Rename "$INSTDIR\launcher" "$INSTDIR\releases\old\launcher"
    Rename "$INSTDIR\package.json" "$INSTDIR\releases\old\package.json"
    Rename "$INSTDIR\release.json" "$INSTDIR\releases\old\release.json"
    Rename "$INSTDIR\resources" "$INSTDIR\releases\old\resources"
  ${EndIf}

  ${IfNot} ${isUpdated}
    CreateShortCut "$SMPROGRAMS\Vesperun.lnk" "$INSTDIR\Vesperun.exe"
  ${EndIf}
  WriteRegStr HKCU "Software\Vesperun" "Folder" "$INSTDIR"
  WriteRegStr HKCU "${PROTOCOL_KEY}" "" "URL:Vesperun"
  WriteRegStr HKCU "${PROTOCOL_KEY}" "URL Protocol" ""
  WriteRegStr HKCU "${PROTOCOL_KEY}\DefaultIcon" "" '"$INSTDIR\Vesperun.exe",0'
  WriteRegStr HKCU "${PROTOCOL_KEY}\shell\open\command" "" '"$INSTDIR\Vesperun.exe" "%1"'
  WriteRegStr HKCU "${UNINSTALL_KEY}" "DisplayName" "Vesperun"
  WriteRegStr HKCU "${UNINSTALL_KEY}" "DisplayVersion" "${VERSION}"
  WriteRegStr HKCU "${UNINSTALL_KEY}" "DisplayIcon" '"$INSTDIR\Vesperun.exe",0'
  WriteRegStr HKCU "${UNINSTALL_KEY}" "Publisher" "Vesperun"
  WriteRegStr HKCU "${UNINSTALL_KEY}" "InstallLocation" "$INSTDIR"
  WriteRegStr HKCU "${UNINSTALL_KEY}" "UninstallString" '"$INSTDIR\Uninstall.exe"'
  WriteRegStr HKCU "${UNINSTALL_KEY}" "QuietUninstallString" '"$INSTDIR\Uninstall.exe" /S'
  WriteRegDWORD HKCU "${UNINSTALL_KEY}" "EstimatedSize" ${KILOBYTES}
  WriteRegDWORD HKCU "${UNINSTALL_KEY}" "NoModify" 1
  WriteRegDWORD HKCU "${UNINSTALL_KEY}" "NoRepair" 1

  ; Whoever was quicker to open the old release keeps it; the next installer removes it.
  !insertmacro findRunning
  ${IfNot} ${Errors}
    Call removeReleases
  ${EndIf}
SectionEnd

Function .onInstSuccess
  ${If} $ForceRun == 1
  ${OrIfNot} ${Silent}
    Call startProgram
  ${EndIf}
FunctionEnd

Function .onInstFailed
  SetOutPath "$PROFILE"
  ${If} $Release != ""
    RMDir /r "$INSTDIR\releases\$Release"
  ${EndIf}
  Delete "$INSTDIR\*.new"
  ${If} $ForceRun == 1
    Call startProgram
  ${EndIf}
FunctionEnd

; Whoever runs this as administrator would open the program, and with it the browser, as administrator too. The desktop
; opens it as the player. An update was started by the program, and has the player's rights already.
Function startProgram
  ${If} ${isUpdated}
    Exec '"$INSTDIR\Vesperun.exe" --updated'
  ${Else}
    Exec '"$WINDIR\explorer.exe" "$INSTDIR\Vesperun.exe"'
  ${EndIf}
FunctionEnd

; The program removes its own caches. Whatever keeps it from that may pass: one that runs is perhaps just closing.
Function un.removeCaches
  again:
  StrCpy $R0 0
  ${Do}
    ClearErrors
    ExecWait '"$INSTDIR\Vesperun.exe" --uninstall-client-cache' $R1
    ${If} ${Errors}
      StrCpy $R1 "not started"
    ${EndIf}
    ${If} $R1 == 0
      Return
    ${EndIf}
    Sleep 1000
    IntOp $R0 $R0 + 1
  ${LoopUntil} $R0 > 4
  ${If} $R1 == 21
    MessageBox MB_RETRYCANCEL|MB_ICONSTOP "${CLOSE_FIRST}" /SD IDCANCEL IDRETRY again
    Abort
  ${EndIf}
  ${If} ${FileExists} "$APPDATA\Vesperun\*.*"
    StrCpy $Left "$Left$\r$\n$APPDATA\Vesperun"
  ${EndIf}
FunctionEnd

; Ends with 0 when all is gone, with 2 when nothing was removed because the program runs, and with 3 when something is
; left. Whoever wants to know starts it with "_?=" and its folder: otherwise it goes on in a process of its own.
Section "Uninstall"
  !insertmacro showOnlyName
  ${If} $OneRelease == 1
    !insertmacro VSPRemoveOwnedFiles
    Return
  ${EndIf}
  !insertmacro oneAtATime
  ; No folder can go while somebody works in it.
  SetOutPath "$PROFILE"
  Call un.removeCaches
  ClearErrors
  Delete "$INSTDIR\Vesperun.exe"
  ${If} ${Errors}
    MessageBox MB_OK|MB_ICONSTOP "${CLOSE_FIRST}" /SD IDOK
    Abort
  ${EndIf}
  Call un.removeReleases
  RMDir "$INSTDIR\releases"
  Delete "$INSTDIR\current"
  Delete "$INSTDIR\*.new"
  Delete "$SMPROGRAMS\Vesperun.lnk"
  DeleteRegKey HKCU "${PROTOCOL_KEY}"
  DeleteRegKey HKCU "${UNINSTALL_KEY}"
  DeleteRegKey HKCU "Software\Vesperun"
  Delete "$INSTDIR\Uninstall.exe"
  RMDir "$INSTDIR"
  ${If} $Left != ""
    SetErrorLevel 3
    MessageBox MB_OK|MB_ICONEXCLAMATION "${LEFT_OVER}$\r$\n$Left" /SD IDOK
  ${EndIf}
SectionEnd
