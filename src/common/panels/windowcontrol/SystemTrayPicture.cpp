#include "windowcontrol/SystemTrayPicture.h"

CScreenPicture TheSystemTrayPicture;

HRESULT SystemTrayLoadArt() {
    return TheSystemTrayPicture.GetTexture() ? S_OK
                                             : TheSystemTrayPicture.LoadFromContainer(u"wnd.arc", u"SystemTray.wag");
}

void SystemTrayReleaseArt() {
    TheSystemTrayPicture.Release();
}

HRESULT SystemTrayTempRelease() {
    CVTexture* const texture = TheSystemTrayPicture.GetTexture();
    return texture ? texture->RequestTemporaryRelease() : E_NOT_INITIALISED;
}

HRESULT SystemTrayTempRestore() {
    CVTexture* const texture = TheSystemTrayPicture.GetTexture();
    return texture ? texture->RestoreTemporaryRelease() : E_NOT_INITIALISED;
}
