; The acceleration process is the program itself under another name. Copied here, it has the program's description,
; signature and fuses, and the installer holds the largest file once. The uninstaller removes the whole folder.
!macro customInstall
  CopyFiles /SILENT "$INSTDIR\${APP_EXECUTABLE_FILENAME}" "$INSTDIR\ZovoAccelerationHelper.exe"
!macroend
