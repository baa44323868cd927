; Installs Vesperun for the current user, or replaces the version that is there. Whatever goes wrong, that version
; stays. The build says where the PACKAGE lies, its VERSION and size in KILOBYTES, and with OWNED which files are ours.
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
Var Failed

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
!macroend

Function .onInit
  !insertmacro readSwitches
FunctionEnd

Function un.onInit
  !insertmacro readSwitches
FunctionEnd

; A program that runs can't be written to. The one that started this installer takes a moment to close; a player who
; started it is told at once.
Function waitForProgram
  StrCpy $R2 60
  ${IfNot} ${Silent}
    StrCpy $R2 4
  ${EndIf}
  ${DoWhile} ${FileExists} "$INSTDIR\Vesperun.exe"
    StrCpy $R0 0
    ${Do}
      ClearErrors
      FileOpen $R1 "$INSTDIR\Vesperun.exe" a
      ${IfNot} ${Errors}
        FileClose $R1
        Return
      ${EndIf}
      Sleep 500
      IntOp $R0 $R0 + 1
    ${LoopUntil} $R0 > $R2
    MessageBox MB_RETRYCANCEL|MB_ICONSTOP "Close Vesperun and retry." /SD IDCANCEL IDRETRY again
    Abort
    again:
  ${Loop}
FunctionEnd

; Moves all that lies in $R0 to the same places in $R1: whole folders where it can, so that little can come between.
Function moveAll
  CreateDirectory "$R1"
  FindFirst $R2 $R3 "$R0\*"
  ${DoUntil} $R3 == ""
    ${If} $R3 != "."
    ${AndIf} $R3 != ".."
      Call moveOne
    ${EndIf}
    FindNext $R2 $R3
  ${Loop}
  FindClose $R2
FunctionEnd

Function moveOne
  ClearErrors
  ${If} ${FileExists} "$R0\$R3\*.*"
    ${IfNot} ${FileExists} "$R1\$R3"
      Rename "$R0\$R3" "$R1\$R3"
      ${IfNot} ${Errors}
        Return
      ${EndIf}
    ${EndIf}
    Push $R0
    Push $R1
    Push $R2
    Push $R3
    StrCpy $R0 "$R0\$R3"
    StrCpy $R1 "$R1\$R3"
    Call moveAll
    Pop $R3
    Pop $R2
    Pop $R1
    Pop $R0
    Return
  ${EndIf}
  ; A scanner may be looking at a file that has just been written.
  StrCpy $R4 0
  ${Do}
    ClearErrors
    Delete "$R1\$R3"
    Rename "$R0\$R3" "$R1\$R3"
    ${IfNot} ${Errors}
      Return
    ${EndIf}
    Sleep 250
    IntOp $R4 $R4 + 1
  ${LoopUntil} $R4 > 20
  StrCpy $Failed 1
FunctionEnd

Function takeBack
  StrCpy $Updated 1
  !insertmacro VSPRemoveOwnedFiles
FunctionEnd

; The names of a package's files tell a player nothing.
!macro showOnlyName
  SetDetailsPrint textonly
  DetailPrint "Vesperun ${VERSION}"
  SetDetailsPrint none
!macroend

Section
  !insertmacro showOnlyName
  ; Nothing is touched before everything is there.
  InitPluginsDir
  SetOutPath "$PLUGINSDIR\new"
  ClearErrors
  File /r "${PACKAGE}/*"
  WriteUninstaller "$PLUGINSDIR\new\Uninstall.exe"
  ${If} ${Errors}
    Abort
  ${EndIf}
  ; What starts from here lies in no folder that has to go.
  SetOutPath "$PROFILE"
  Call waitForProgram

  ; Only the version that is there knows which files are its own. It lays them beside its uninstaller.
  ${If} ${FileExists} "$INSTDIR\Uninstall.exe"
    CopyFiles /SILENT "$INSTDIR\Uninstall.exe" "$PLUGINSDIR\Uninstall.exe"
    ExecWait '"$PLUGINSDIR\Uninstall.exe" /S --updated _?=$INSTDIR' $0
    ${If} $0 != 0
      Abort
    ${EndIf}
    Rename "$INSTDIR\Uninstall.exe" "$PLUGINSDIR\old\Uninstall.exe"
  ${EndIf}

  StrCpy $Failed 0
  StrCpy $R0 "$PLUGINSDIR\new"
  StrCpy $R1 "$INSTDIR"
  Call moveAll
  ${If} $Failed == 1
    Call takeBack
    Abort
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
SectionEnd

Function .onInstSuccess
  ${If} $ForceRun == 1
  ${OrIfNot} ${Silent}
    Call startProgram
  ${EndIf}
FunctionEnd

Function .onInstFailed
  SetOutPath "$PROFILE"
  ${If} ${FileExists} "$PLUGINSDIR\old\*.*"
    StrCpy $R0 "$PLUGINSDIR\old"
    StrCpy $R1 "$INSTDIR"
    Call moveAll
  ${EndIf}
  ${If} $ForceRun == 1
    Call startProgram
  ${EndIf}
FunctionEnd

Function startProgram
  ${If} ${isUpdated}
    Exec '"$INSTDIR\Vesperun.exe" --updated'
  ${Else}
    Exec '"$INSTDIR\Vesperun.exe"'
  ${EndIf}
FunctionEnd

Section "Uninstall"
  !insertmacro showOnlyName
  ${IfNot} ${isUpdated}
    ExecWait '"$INSTDIR\Vesperun.exe" --uninstall-client-cache' $0
    ${If} $0 == 21
      MessageBox MB_OK|MB_ICONSTOP "Close Vesperun and retry." /SD IDOK
      Abort
    ${EndIf}
  ${EndIf}
  !insertmacro VSPRemoveOwnedFiles
  ${If} ${isUpdated}
    ; The installer of the next version started this, and puts them back if it fails.
    ClearErrors
    Rename "$PLUGINSDIR\vsp-owned-old" "$EXEDIR\old"
    ${If} ${Errors}
      !insertmacro VSPRestoreOwnedFiles kept
      Abort
    ${EndIf}
  ${Else}
    Delete "$SMPROGRAMS\Vesperun.lnk"
    DeleteRegKey HKCU "${PROTOCOL_KEY}"
    DeleteRegKey HKCU "${UNINSTALL_KEY}"
    DeleteRegKey HKCU "Software\Vesperun"
    Delete "$INSTDIR\Uninstall.exe"
    RMDir "$INSTDIR"
  ${EndIf}
SectionEnd
