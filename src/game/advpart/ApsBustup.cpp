#include "ApsBustup.h"

#include "EffectCommand.h"
#include "Transition.h"
#include "advobject/AdvObjectManager.h"
#include "pictures/WagUtility.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioInput.h"
#include "tasksystem/TaskUtility.h"
#include "text/Format.h"

namespace {

using AdvObject::CObject;
using AdvObject::ImageBank;

constexpr auto BustupType = static_cast<std::uint32_t>(AdvObjectType::Bustup);
constexpr std::uint32_t BustupCount = 100;

/// As a script describes it.
struct SBustup {
    enum Flag : std::int32_t { Shown = 1, KeepsLook = 4 };

    std::int32_t flags = 0;
    std::int32_t number = 0;
    std::int32_t picture = 0;  ///< From 1 on.
    std::int32_t order = 0;
    POINT position;

    SBustup() = default;
    SBustup(std::int32_t what, std::int32_t which, std::int32_t image, std::int32_t drawOrder, std::int32_t x,
            std::int32_t y)
        : flags(what), number(which), picture(image), order(drawOrder), position{x, y} {}
    bool IsShown() const { return (flags & Shown) != 0; }
    std::uint32_t GetId() const { return AdvObjectMakeId(BustupType, static_cast<std::uint32_t>(number)); }
};
using Bustups = std::vector<SBustup>;

// What a script may ask for.

bool IsPictureValid(const ScriptCall& call, std::size_t position, const SBustup& bustup) {
    constexpr std::int32_t MaxEdge = 1024;
    if (bustup.picture == 0) {
        call.ReportMistake(Here(),
                           u"第 %u バストアップの画像番号の指定が間違っています。\nバッファ番号は 1 以上の範囲で指定"
                           u"してください。",
                           position);
        return false;
    }
    SIZE size;
    if (!WagGetBustupFrameSize(static_cast<std::uint32_t>(bustup.picture), false, &size)) {
        call.ReportMistake(Here(), u"第 %u バストアップの画像番号 %u の画像が存在していないか、破損しています。\n",
                           position, bustup.picture);
        return false;
    }
    if (size.cx > MaxEdge || size.cy > MaxEdge) {
        call.ReportMistake(Here(), u"第 %u バストアップの画像番号 %u の画像の尺寸が %u を超えています。\nw=%u, h=%u",
                           position, bustup.picture, MaxEdge, size.cx, size.cy);
        return false;
    }
    return true;
}

/// Reports all that is wrong.
bool AreValid(const ScriptCall& call, const Bustups& bustups) {
    bool valid = true;
    for (std::size_t i = 0; i < bustups.size(); ++i) {
        const std::size_t position = i + 1;
        if (bustups[i].number < 1 || bustups[i].number > static_cast<std::int32_t>(BustupCount)) {
            call.ReportMistake(Here(),
                               u"第 %u バストアップのバッファ番号の指定が間違っています。\nバッファ番号は 1 ～ %u の"
                               u"範囲で指定してください。",
                               position, BustupCount);
            valid = false;
        }
        valid = (!bustups[i].IsShown() || IsPictureValid(call, position, bustups[i])) && valid;
    }
    return valid;
}

// Objects.

HRESULT ReadOrigin(std::int32_t picture, POINT& origin) {
    std::u16string file;
    std::uint32_t entry = 0;
    WagMakeBustupName(static_cast<std::uint32_t>(picture), file, entry);
    return WagReadEntryOriginFromFile(origin, file, entry);
}

void ResetLook(CObject& object) {
    object.DeleteModules();
    object.SetBlendMode(0);
    object.SetOpacity(255);
    object.SetColor(White);
    object.SetAnchor(AdvObjectOriginX | AdvObjectOriginY);
}

CObject* Create(const SBustup& bustup) {
    return TheObjectManager.CreateObject(bustup.GetId(), static_cast<std::uint32_t>(bustup.order),
                                         AdvObjectBustupLayer | AdvObjectReuse, Format(u"bustup-%u", bustup.number));
}

/// Begins to load the picture. A figure that is there already keeps its old one until Apply.
HRESULT Prepare(const SBustup& bustup) {
    CObject* object = TheObjectManager.FindObject(bustup.GetId());
    if (!object) {
        object = Create(bustup);
        if (!object) {
            return LogFail(E_FAIL);
        }
        ResetLook(*object);
        object->SetVisible(false);
    }
    object->SetImage(AdvObject::MakeImageId(ImageBank::Bustup, bustup.picture - 1), true);
    return LogHr(object->LoadImage());
}

HRESULT Apply(const SBustup& bustup) {
    CObject* const object = Create(bustup);
    if (!object) {
        return LogFail(E_FAIL);
    }
    TRY(LogHr(object->WaitImageLoad(true)));
    TRY(LogHr(object->Refresh()));
    if ((bustup.flags & SBustup::KeepsLook) == 0) {
        ResetLook(*object);
    }
    POINT origin;
    MayFail(ReadOrigin(bustup.picture - 1, origin));
    object->SetOriginOffset(origin);
    object->SetPosition(bustup.position);
    return S_OK;
}

/// A figure for which `step` fails is removed; the failure is logged already.
void ForEachShown(const Bustups& bustups, HRESULT (*step)(const SBustup&)) {
    for (const SBustup& bustup : bustups) {
        if (bustup.IsShown() && Failed(step(bustup))) {
            TheObjectManager.DeleteObject(bustup.GetId());
        }
    }
}

void ApplyAll(const Bustups& bustups) {
    for (const SBustup& bustup : bustups) {
        if (!bustup.IsShown()) {
            TheObjectManager.DeleteObject(bustup.GetId());
        }
    }
    ForEachShown(bustups, Apply);
}

// The change under a cross-fade: load, keep the old screen, then swap.

class CTevWork_Bustup final : public IScriptCommandWork {
public:
    Bustups bustups;
    std::uint32_t fadeTime = 0;
};

bool MayFade(const ScriptCall& call, const CTWork_Adventure& adventure) {
    if (TaskIsActive(adventure.GetTask(AdvTask::Transition))) {
        call.ReportMistake(Here(), u"既にトランジションが動作中の為、フェードを行いません。");
        return false;
    }
    if (TaskIsActive(adventure.GetTask(AdvTask::Fade))) {
        call.ReportMistake(Here(), u"既にフェードが動作中の為、フェードを行いません。");
        return false;
    }
    return !ScenarioIsSkipping();
}

HRESULT Swap(ScriptCall& call) {
    CTevWork_Bustup* item = nullptr;
    CTWork_Adventure* adventure = nullptr;
    TRY(call.GetPending(item));
    TRY(call.GetOwner(adventure));
    ApplyAll(item->bustups);
    return WaitForEffect(call, *adventure, AdvTask::Transition);
}

bool IsLoading(const SBustup& bustup) {
    CObject* const object = TheObjectManager.FindObject(bustup.GetId());
    return object && Succeeded(object->WaitImageLoad(GetSkipState())) && object->IsLoading();
}

HRESULT WaitForPictures(ScriptCall& call) {
    CTevWork_Bustup* item = nullptr;
    CTWork_Adventure* adventure = nullptr;
    TRY(call.GetPending(item));
    TRY(call.GetOwner(adventure));
    if (std::ranges::any_of(item->bustups, IsLoading)) {
        return S_OK;
    }
    if (!ArePassingEffectsShown()) {
        return Swap(call);
    }
    TRY(LogHr(TransCrossFadeStart({.slot = adventure->Slot(AdvTask::Transition),
                                   .parent = adventure->GetAdventureTask(),
                                   .drawPriority = DrawPriority::StageTransition,
                                   .duration = item->fadeTime})));
    return call.Wait(Swap);
}

HRESULT Change(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t time, Bustups bustups) {
    const std::uint32_t fadeTime = GetEffectTime(time);
    if (fadeTime != static_cast<std::uint32_t>(time)) {
        LogPrint(Here(), LogType::Warning, u"warning");
    }
    ForEachShown(bustups, Prepare);
    if (fadeTime == 0 || !MayFade(call, adventure)) {
        ApplyAll(bustups);
        return call.Next();
    }
    auto item = std::make_unique<CTevWork_Bustup>();
    item->bustups = std::move(bustups);
    item->fadeTime = fadeTime;
    return call.Wait(std::move(item), WaitForPictures);
}

// Commands.

HRESULT SetBustups(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t time,
                   const ScriptGroups<SBustup, std::int32_t, std::int32_t, std::int32_t, std::int32_t, std::int32_t,
                                      std::int32_t>& bustups) {
    constexpr std::size_t MostAtOnce = 10;
    if (bustups.entries.size() > MostAtOnce) {
        call.ReportMistake(Here(), u"only %u figures can change at once", MostAtOnce);
        return call.Next();
    }
    if (!AreValid(call, bustups.entries)) {
        return call.Next();
    }
    return Change(call, adventure, time, bustups.entries);
}

HRESULT Clear(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t time) {
    Bustups gone(BustupCount);
    for (std::uint32_t i = 0; i < BustupCount; ++i) {
        gone[i].number = static_cast<std::int32_t>(i + 1);
    }
    return Change(call, adventure, time, std::move(gone));
}

HRESULT AnchorByOrigin(ScriptCall& call, std::int32_t type, std::int32_t number) {
    if (number == 0) {
        call.ReportMistake(Here(), u"ID に 0 を指定するこ與はできません。");
        return call.Next();
    }
    const std::uint32_t id = AdvObjectMakeId(static_cast<std::uint32_t>(type), static_cast<std::uint32_t>(number));
    CObject* const object = TheObjectManager.FindObject(id);
    if (!object) {
        return call.Next();
    }
    const std::int32_t picture = object->GetImageId() - AdvObject::MakeImageId(ImageBank::Bustup);
    if (picture < 0 || picture >= AdvObject::BankSize) {
        call.ReportMistake(Here(), u"オブジェクト %u( %u, %u ) の画像はバストアップ用ではありません。", id, type,
                           number);
        return call.Next();
    }
    POINT origin;
    if (Failed(ReadOrigin(picture, origin))) {
        call.ReportMistake(Here(), u"画像に原点情報が添付されていないようです。: index=%u", picture);
    }
    object->SetAnchor(AdvObjectOriginX | AdvObjectOriginY);
    object->SetOriginOffset(origin);
    return call.Next();
}

HRESULT Align(ScriptCall& call, std::int32_t horizontal, std::int32_t vertical) {
    CurrentGameState().GetSceneParam().SetTextFlags(AdvObjectHAlignFlag(static_cast<std::uint32_t>(horizontal)) |
                                                    AdvObjectVAlignFlag(static_cast<std::uint32_t>(vertical)));
    return call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<AnchorByOrigin>(146, "figure-origin"),
    Command<SetBustups>(151, "figures"),
    Command<Clear>(152, "figures-clear"),
    Command<Align>(153, "figures-align"),
};

}  // namespace

std::span<const ScriptCommand> ApsBustupCommands() {
    return Commands;
}
