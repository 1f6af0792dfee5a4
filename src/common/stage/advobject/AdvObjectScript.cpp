#include "advobject/AdvObjectScript.h"

#include <algorithm>
#include <limits>

#include "advobject/AdvObjectManager.h"
#include "app/Log.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/WrappedMath.h"
#include "text/Format.h"

namespace {

using AdvObject::CObject;

/// Which objects a command is for. Only the low byte of a type counts.
struct Targets {
    std::uint32_t type;
    std::uint32_t localId;

    Targets(std::int32_t typeArgument, std::int32_t idArgument)
        : type(static_cast<std::uint8_t>(typeArgument)), localId(static_cast<std::uint32_t>(idArgument)) {}
    std::uint32_t GetId() const { return AdvObjectMakeId(type, localId); }
};

/// One object, or all of the type for number 0, in the order of their ids. Nobody is found for a wrong number: the
/// script goes on.
HRESULT Find(const Targets& targets, std::vector<CObject*>& objects) {
    if (targets.localId != 0) {
        if (CObject* const object = TheObjectManager.FindObject(targets.GetId())) {
            objects.push_back(object);
        }
        return S_OK;
    }
    std::uint32_t first = 0;
    std::uint32_t end = 0;
    if (!AdvObjectIdRange(targets.type, first, end)) {
        return E_FAIL;
    }
    for (const auto& [id, object] : TheObjectManager.GetObjects()) {
        if (id >= first && id < end) {
            objects.push_back(object.get());
        }
    }
    return S_OK;
}

HRESULT FindOrReport(const ScriptCall& call, const Targets& targets, std::vector<CObject*>& objects) {
    const HRESULT hr = Find(targets, objects);
    if (Succeeded(hr) && objects.empty() && targets.localId != 0) {
        call.ReportMistake(Here(), u"AdvObject %u ( type=%s, id=%u ) は存在していません。", targets.GetId(),
                           AdvObjectTypeName(targets.type), targets.localId);
    }
    return hr;
}

/// Does something with each target, and ends the command unless that failed.
template <typename Function>
HRESULT ForEach(ScriptCall& call, const Targets& targets, Function function) {
    std::vector<CObject*> objects;
    TRY(FindOrReport(call, targets, objects));
    for (CObject* const object : objects) {
        if constexpr (std::is_void_v<decltype(function(*object))>) {
            function(*object);
        } else if (const HRESULT hr = function(*object); Failed(hr)) {
            return LogHr(hr);
        }
    }
    return call.Next();
}

HRESULT Create(ScriptCall& call, std::int32_t type, std::int32_t id, std::int32_t layer, std::int32_t order,
               std::int32_t x, std::int32_t y, std::int32_t width, std::int32_t height, std::int32_t blend,
               std::int32_t opacity, std::int32_t color, bool visible) {
    constexpr std::uint32_t defaultLayer = 2;

    const Targets target(type, id);
    if (id == 0) {
        call.ReportMistake(Here(), u"id=0 を指定してオブジェクトを作成するこ與はできません。\n");
        return call.Next();
    }
    const std::uint32_t flags = AdvObjectLayerFlag(static_cast<std::uint8_t>(layer), defaultLayer) | AdvObjectReuse;
    CObject* const object =
        TheObjectManager.CreateObject(target.GetId(), static_cast<std::uint32_t>(order), flags,
                                      Format(u"%s-%u", AdvObjectTypeName(target.type), target.localId));
    if (!object) {
        return LogFail(E_FAIL);
    }
    object->DeleteModules();
    object->SetImage(AdvObject::NoImage);
    object->SetSize({static_cast<std::uint16_t>(width), static_cast<std::uint16_t>(height)});
    object->SetPosition({static_cast<std::int16_t>(x), static_cast<std::int16_t>(y)});
    object->SetBlendMode(static_cast<std::uint8_t>(blend));
    object->SetOpacity(opacity);
    object->SetColor({static_cast<std::uint32_t>(color)});
    object->SetVisible(visible);
    TRY(LogHr(object->LoadImage()));
    return call.Next();
}

HRESULT Delete(ScriptCall& call, std::int32_t type, std::int32_t id) {
    std::vector<CObject*> objects;
    TRY(Find({type, id}, objects));
    for (const CObject* const object : objects) {
        TheObjectManager.DeleteObject(object->GetId());
    }
    return call.Next();
}

HRESULT Show(ScriptCall& call, std::int32_t type, std::int32_t id, bool visible) {
    return ForEach(call, {type, id}, [visible](CObject& object) {
        const HRESULT hr = object.WaitImageLoad(true);
        if (Succeeded(hr)) {
            object.SetVisible(visible);
        }
        return hr;
    });
}

HRESULT Align(ScriptCall& call, std::int32_t type, std::int32_t id, std::int32_t horizontal, std::int32_t vertical) {
    constexpr std::uint32_t last = 2;
    const std::uint32_t h = static_cast<std::uint8_t>(horizontal);
    const std::uint32_t v = static_cast<std::uint8_t>(vertical);
    if (h > last || v > last) {
        return LogFail(E_FAIL);
    }
    return ForEach(call, {type, id},
                   [=](CObject& object) { object.SetAnchor(AdvObjectHAlignFlag(h) | AdvObjectVAlignFlag(v)); });
}

/// Sets a pair of numbers, or adds to it.
template <POINT (CObject::*Get)() const, void (CObject::*Set)(POINT)>
HRESULT Change(ScriptCall& call, std::int32_t type, std::int32_t id, bool relative, std::int32_t x, std::int32_t y) {
    return ForEach(call, {type, id}, [=](CObject& object) {
        const POINT now = relative ? (object.*Get)() : POINT();
        (object.*Set)({WrapAdd(now.x, x), WrapAdd(now.y, y)});
    });
}

HRESULT Rotate(ScriptCall& call, std::int32_t type, std::int32_t id, bool relative, std::int32_t angle) {
    constexpr std::int32_t fullTurn = 3600;
    return ForEach(call, {type, id}, [=](CObject& object) {
        object.SetRotation(WrapAdd(angle, relative ? object.GetRotation() : 0) % fullTurn);
    });
}

HRESULT SetOpacity(ScriptCall& call, std::int32_t type, std::int32_t id, std::int32_t mode, std::int32_t value) {
    constexpr std::uint8_t absolute = 0, relative = 1;
    constexpr std::int16_t most = 256;

    const auto how = static_cast<std::uint8_t>(mode);
    if (how != absolute && how != relative) {
        call.ReportMistake(Here(), u"値の指定方法が不正です。");
        return call.Next();
    }
    const auto asked = static_cast<std::int16_t>(value);
    const std::int16_t opacity = std::min(how == absolute ? std::max<std::int16_t>(asked, 0) : asked, most);
    if (opacity != asked) {
        call.ReportMistake(Here(), u"不透明度の指定が不正です。");
    }
    return ForEach(call, {type, id}, [=](CObject& object) {
        object.SetOpacity(how == relative ? std::clamp(object.GetOpacity() + opacity, 0, 255) : opacity);
    });
}

HRESULT SetColor(ScriptCall& call, std::int32_t type, std::int32_t id, std::int32_t color) {
    return ForEach(call, {type, id},
                   [color](CObject& object) { object.SetColor({static_cast<std::uint32_t>(color)}); });
}

HRESULT SetBlend(ScriptCall& call, std::int32_t type, std::int32_t id, std::int32_t blend) {
    return ForEach(call, {type, id}, [blend](CObject& object) {
        return object.SetBlendMode(static_cast<std::uint8_t>(blend)) ? S_OK : E_FAIL;
    });
}

HRESULT SetImage(ScriptCall& call, std::int32_t type, std::int32_t id, std::int32_t bankArgument, std::int32_t index,
                 std::int32_t part) {
    const auto bank = static_cast<AdvObject::ImageBank>(static_cast<std::uint8_t>(bankArgument));
    const bool countsFromOne = bank == AdvObject::ImageBank::Background || bank == AdvObject::ImageBank::Bustup;
    if (countsFromOne && index == 0) {
        call.ReportMistake(Here(), u"画像バンク「bg」與「bustup」は画像インデックスに 0 を指定するこ與はできません。");
        return call.Next();
    }
    // A number below 0 leads out of the bank: in the first one, to no picture.
    const std::int64_t imageId =
        static_cast<std::int64_t>(bank) * AdvObject::BankSize + index - (countsFromOne ? 1 : 0);
    if (imageId > std::numeric_limits<std::int32_t>::max()) {
        return LogFail(E_INVALIDARG);
    }
    return ForEach(call, {type, id}, [=](CObject& object) {
        object.CancelImageLoad();
        object.SetImage(static_cast<std::int32_t>(std::max<std::int64_t>(imageId, AdvObject::NoImage)));
        object.SetImagePart(static_cast<std::uint8_t>(part));
        return object.LoadImage();
    });
}

HRESULT SetImagePart(ScriptCall& call, std::int32_t type, std::int32_t id, std::int32_t part) {
    return ForEach(call, {type, id}, [part](CObject& object) { object.SetImagePart(static_cast<std::uint8_t>(part)); });
}

struct ImageLoadWait : IScriptCommandWork {
    ImageLoadWait(Targets waitTargets, bool mustBlock) : targets(waitTargets), blocking(mustBlock) {}
    Targets targets;
    bool blocking;  ///< The game stands still until the pictures are there.
};

HRESULT PollImageLoad(ScriptCall& call) {
    ImageLoadWait* item = nullptr;
    TRY(call.GetPending(item));
    std::vector<CObject*> objects;
    TRY(Find(item->targets, objects));
    for (CObject* const object : objects) {
        TRY(LogHr(object->WaitImageLoad(item->blocking || GetSkipState())));
    }
    return std::ranges::any_of(objects, &CObject::IsLoading) ? S_OK : call.Next();
}

HRESULT WaitForImage(ScriptCall& call, std::int32_t type, std::int32_t id, bool blocking) {
    const Targets targets(type, id);
    std::vector<CObject*> objects;
    TRY(FindOrReport(call, targets, objects));
    TRY(call.Wait(std::make_unique<ImageLoadWait>(targets, blocking), PollImageLoad));
    return PollImageLoad(call);
}

constexpr ScriptCommand Commands[] = {
    Command<Create, SkipCheck::No>(132, "object-create"),
    Command<Delete, SkipCheck::No>(133, "object-delete"),
    Command<Show, SkipCheck::No>(134, "object-show"),
    Command<Align, SkipCheck::No>(135, "object-align"),
    Command<Change<&CObject::GetOffset, &CObject::SetOffset>, SkipCheck::No>(136, "object-offset"),
    Command<Change<&CObject::GetPosition, &CObject::SetPosition>, SkipCheck::No>(137, "object-position"),
    Command<Change<&CObject::GetZoom, &CObject::SetZoom>, SkipCheck::No>(138, "object-zoom"),
    Command<Rotate, SkipCheck::No>(139, "object-rotation"),
    Command<SetOpacity, SkipCheck::No>(140, "object-opacity"),
    Command<SetColor, SkipCheck::No>(141, "object-color"),
    Command<SetBlend, SkipCheck::No>(142, "object-blend"),
    Command<SetImage, SkipCheck::No>(143, "object-image"),
    Command<SetImagePart, SkipCheck::No>(144, "object-image-part"),
    Command<WaitForImage, SkipCheck::No>(145, "object-image-wait"),
};

}  // namespace

std::span<const ScriptCommand> ObjectCommands() {
    return Commands;
}
