#include "ApsBackground.h"

#include "advobject/AdvObjectBg.h"
#include "advobject/AdvObjectManager.h"
#include "pictures/WagUtility.h"
#include "savecontrol/GlobalSave.h"

namespace {

/// Where a background lies among the others.
struct Place {
    std::int32_t number = 1;
    std::int32_t layer = 1;
    std::int32_t order = 0;
};

bool IsPlaceValid(const ScriptCall& call, const Place& place) {
    constexpr std::uint32_t LayerLimit = 255, OrderLimit = 0xFFFFFF;
    const auto number = static_cast<std::uint32_t>(place.number);
    const bool isNumber = number >= 1 && number <= AdvObjectBgCount;
    const bool isLayer = static_cast<std::uint32_t>(place.layer) < LayerLimit;
    const bool isOrder = static_cast<std::uint32_t>(place.order) < OrderLimit;
    if (!isNumber) {
        call.ReportMistake(Here(), u" bg 番号が不正です。 ");
    }
    if (!isLayer) {
        call.ReportMistake(Here(), u"レイヤー番号が不正です。 ");
    }
    if (!isOrder) {
        call.ReportMistake(Here(), u"描画優先度が不正です。 ");
    }
    return isNumber && isLayer && isOrder;
}

HRESULT Show(const Place& place, std::int32_t picture, bool unlock, bool waits) {
    constexpr std::int32_t PicturesInExtras = 523;
    const auto number = static_cast<std::uint32_t>(place.number);
    TRY(LogHr(AdvObjectCreateBg(TheObjectManager, number, static_cast<std::uint32_t>(place.layer),
                                static_cast<std::uint32_t>(place.order), picture - 1)));
    if (unlock && picture <= PicturesInExtras) {
        GlobalSaveUnlockCg(static_cast<std::uint32_t>(picture - 1));
    }
    const std::uint32_t id = AdvObjectMakeId(static_cast<std::uint32_t>(AdvObjectType::Background), number);
    return waits ? LogHr(TheObjectManager.FindObject(id)->WaitImageLoad(true)) : S_OK;
}

HRESULT ReplaceAll(ScriptCall& call, std::int32_t mode, std::int32_t picture, bool goesOn) {
    constexpr std::int32_t WithSecondPicture = 2;
    if (picture != 0 && !WagGetBackgroundFrameSize(static_cast<std::uint32_t>(picture), nullptr)) {
        call.ReportMistake(Here(), u"指定された画像 %u は存在していません。", picture);
        return call.Next();
    }
    AdvObjectDeleteAllBg(TheObjectManager);
    if (picture != 0) {
        TRY(Show({}, picture, true, !goesOn));
    }
    if (mode == WithSecondPicture) {
        TRY(Show({.number = 2, .order = 1}, 2, false, !goesOn));
    }
    return call.Next();
}

HRESULT SetOne(ScriptCall& call, std::int32_t number, std::int32_t layer, std::int32_t order, std::int32_t picture,
               bool unlock, bool goesOn) {
    const Place place{number, layer, order};
    if (!IsPlaceValid(call, place)) {
        return call.Next();
    }
    if (picture == 0) {
        AdvObjectDeleteBg(TheObjectManager, static_cast<std::uint32_t>(number));
        return call.Next();
    }
    if (!WagGetBackgroundFrameSize(static_cast<std::uint32_t>(picture), nullptr)) {
        call.ReportMistake(Here(), u"指定された画像 %u が存在しません。", picture);
        return call.Next();
    }
    TRY(Show(place, picture, unlock, !goesOn));
    return call.Next();
}

HRESULT SetColor(ScriptCall& call, std::int32_t number, std::int32_t layer, std::int32_t order, std::int32_t color) {
    if (number == 0) {
        AdvObjectDeleteAllBg(TheObjectManager);
        return call.Next();
    }
    if (!IsPlaceValid(call, {number, layer, order})) {
        return call.Next();
    }
    TRY(LogHr(AdvObjectCreateColorBg(TheObjectManager, static_cast<std::uint32_t>(number),
                                     static_cast<std::uint32_t>(layer), static_cast<std::uint32_t>(order),
                                     {static_cast<std::uint32_t>(color)})));
    return call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<ReplaceAll>(97, "background"),
    Command<SetOne>(98, "background-set"),
    Command<SetColor>(99, "background-color"),
};

}  // namespace

std::span<const ScriptCommand> ApsBackgroundCommands() {
    return Commands;
}
