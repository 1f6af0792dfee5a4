#include "advobject/AdvObjectBg.h"

#include "advobject/AdvObjectManager.h"
#include "advobject/module/FilterColor.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "text/Format.h"

namespace {

using AdvObject::CManager;
using AdvObject::CObject;
using AdvObject::ImageBank;

bool IsNumber(std::uint32_t number) {
    return number >= 1 && number <= AdvObjectBgCount;
}

/// With no modules and in its natural look.
HRESULT Prepare(CManager& manager, std::uint32_t number, std::uint32_t layer, std::uint32_t order, CObject*& object) {
    constexpr auto type = static_cast<std::uint32_t>(AdvObjectType::Background);
    if (!IsNumber(number)) {
        return LogFail(E_INVALIDARG);
    }
    object = manager.CreateObject(AdvObjectMakeId(type, number), order, AdvObjectLayerFlag(layer, 1) | AdvObjectReuse,
                                  Format(u"%s-%u", AdvObjectTypeName(type), number));
    if (!object) {
        return LogFail(E_FAIL);
    }
    object->DeleteModules();
    object->SetBlendMode(0);
    object->SetOpacity(255);
    object->SetColor(White);
    return S_OK;
}

HRESULT Show(CObject& object, std::int32_t imageId) {
    object.SetImage(imageId);
    return LogHr(object.LoadImage());
}

}  // namespace

HRESULT AdvObjectCreateBg(CManager& manager, std::uint32_t number, std::uint32_t layer, std::uint32_t order,
                          std::int32_t image) {
    CObject* object = nullptr;
    TRY(Prepare(manager, number, layer, order, object));
    return Show(*object, AdvObject::MakeImageId(ImageBank::Background, image));
}

HRESULT AdvObjectCreateColorBg(CManager& manager, std::uint32_t number, std::uint32_t layer, std::uint32_t order,
                               COLORREF color) {
    AdvObjectDeleteBg(manager, number);  // nothing of a picture's place may be left
    CObject* object = nullptr;
    TRY(Prepare(manager, number, layer, order, object));
    auto filter = std::make_unique<AdvObject::CModule_Filter_Color>();
    filter->SetParam({255, 0, color});
    object->AddModule(0, std::move(filter));
    object->SetSize(
        {static_cast<std::int32_t>(TheGraphics.GetWidth()), static_cast<std::int32_t>(TheGraphics.GetHeight())});
    return Show(*object, AdvObject::MakeImageId(ImageBank::Plane));
}

HRESULT AdvObjectCreateCanvasBg(CManager& manager, std::uint32_t number, std::uint32_t layer, std::uint32_t order,
                                SIZE size) {
    CObject* object = nullptr;
    TRY(Prepare(manager, number, layer, order, object));
    object->SetSize(size);
    return Show(*object, AdvObject::MakeImageId(ImageBank::Canvas));
}

bool AdvObjectDeleteBg(CManager& manager, std::uint32_t number) {
    return IsNumber(number) &&
           manager.DeleteObject(AdvObjectMakeId(static_cast<std::uint32_t>(AdvObjectType::Background), number));
}

void AdvObjectDeleteAllBg(CManager& manager) {
    for (std::uint32_t number = 1; number <= AdvObjectBgCount; ++number) {
        AdvObjectDeleteBg(manager, number);
    }
}
