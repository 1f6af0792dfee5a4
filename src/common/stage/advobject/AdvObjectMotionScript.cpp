#include "advobject/AdvObjectManager.h"
#include "advobject/AdvObjectScript.h"
#include "advobject/module/KeyFrameMotion.h"
#include "app/Log.h"
#include "scenariocontrol/ScenarioInput.h"
#include "systemoption/SystemInf.h"

namespace {

using AdvObject::CModule;
using AdvObject::CObject;
using Motion = AdvObject::CModule_Animation_KeyFrameMotion;

constexpr std::uint32_t MaxMotion = 10;
constexpr std::uint32_t MotionModuleOffset = 10;  ///< Below it lie the modules of other commands.

/// Which motion of which object a command is for.
struct Target {
    std::uint32_t type;
    std::uint32_t localId;
    std::uint32_t motion;

    Target(std::int32_t typeArgument, std::int32_t idArgument, std::int32_t motionArgument)
        : type(static_cast<std::uint32_t>(typeArgument)),
          localId(static_cast<std::uint32_t>(idArgument)),
          motion(static_cast<std::uint32_t>(motionArgument)) {}
    std::uint32_t GetObjectId() const { return AdvObjectMakeId(type, localId); }
    std::uint32_t GetModuleId() const { return motion + MotionModuleOffset; }

    /// Null when all is well.
    const char16_t* FindMistake() const {
        if (localId == 0) {
            return u"ID の指定が不正です。";
        }
        if (type > static_cast<std::uint32_t>(AdvObjectType::Environment)) {
            return u"Type の指定が不正です。";
        }
        if (motion == 0 || motion > MaxMotion) {
            return u"MotionID の指定が不正です。";
        }
        return GetObjectId() == AdvObjectNoId ? u"Type 與 ID の組み合わせが不正です。" : nullptr;
    }
};

/// A mistake is reported and the script goes on without the motion.
bool Check(const ScriptCall& call, const Target& target) {
    const char16_t* const mistake = target.FindMistake();
    if (mistake) {
        call.ReportMistake(Here(), u"%s", mistake);
    }
    return !mistake;
}

/// Starts a motion from how the object is now to the key. A motion of the same number jumps to its end first.
HRESULT SetMotion(CObject& object, const Target& target, std::uint32_t option, const Motion::Key& key) {
    object.RemoveModule(target.GetModuleId());
    auto motion = std::make_unique<Motion>();
    motion->SetParam({option, {Motion::Key(), key}});
    const HRESULT hr = object.AddModule(target.GetModuleId(), std::move(motion))->Restart();
    if (Failed(hr)) {
        object.RemoveModule(target.GetModuleId());
    }
    return hr;
}

HRESULT StartMotion(ScriptCall& call, const Target& target, std::uint32_t option, const Motion::Key& key) {
    if (!Check(call, target)) {
        return call.Next();
    }
    CObject* const object = TheObjectManager.FindObject(target.GetObjectId());
    if (!object) {
        call.ReportMistake(
            Here(), u"id=%u (type=%u, local-id=%u) の AdvObject は存在していません。\nスクリプトを無視します。\n",
            target.GetObjectId(), target.type, target.localId);
        return call.Next();
    }
    if (Failed(SetMotion(*object, target, option, key))) {
        call.ReportMistake(Here(), u"モーション追加/停止失敗。: id=%u (type=%u, local-id=%u)\n", object->GetId(),
                           target.type, target.localId);
    }
    return call.Next();
}

std::uint32_t GetOption(std::uint32_t moves, bool relative) {
    return moves | (relative ? Motion::IsRelative : 0u);
}

HRESULT Move(ScriptCall& call, std::int32_t type, std::int32_t id, std::int32_t motion, std::int32_t time,
             bool relative, std::int32_t x, std::int32_t y) {
    Motion::Key key;
    key.time = time != 0 ? time : 1;
    key.curves[Motion::PositionChannel] = Motion::Curve::Linear;
    key.values[Motion::PositionX] = x;
    key.values[Motion::PositionY] = y;
    return StartMotion(call, {type, id, motion}, GetOption(Motion::MovesPosition, relative), key);
}

HRESULT Fade(ScriptCall& call, std::int32_t type, std::int32_t id, std::int32_t motion, std::int32_t time,
             bool relative, std::int32_t opacity) {
    Motion::Key key;
    key.time = time != 0 ? time : 1;
    key.curves[Motion::OpacityChannel] = Motion::Curve::Linear;
    key.values[Motion::Opacity] = static_cast<std::int16_t>(opacity);
    return StartMotion(call, {type, id, motion}, GetOption(Motion::MovesOpacity, relative), key);
}

struct MotionWait : IScriptCommandWork {
    MotionWait(const Target& waitTarget, bool maySkip) : target(waitTarget), skippable(maySkip) {}
    Target target;
    bool skippable;
};

CModule* FindMotion(const Target& target) {
    const CObject* const object = TheObjectManager.FindObject(target.GetObjectId());
    return object ? object->FindModule(target.GetModuleId()) : nullptr;
}

/// Whether the motion is to end now.
bool IsSkipped(bool skippable) {
    return (skippable && (ScenarioPollSkip() || IsSkipMode())) || GetSkipState() ||
           !TheSystemInf.IsScreenEffectEnabled();
}

HRESULT PollMotion(ScriptCall& call) {
    MotionWait* item = nullptr;
    TRY(call.GetPending(item));
    CModule* const motion = FindMotion(item->target);
    const bool skipped = IsSkipped(item->skippable);
    if (motion && motion->IsRunning() && !skipped) {
        return S_OK;
    }
    if (motion) {
        motion->Finish();
    }
    return call.Next();
}

HRESULT WaitForMotion(ScriptCall& call, std::int32_t type, std::int32_t id, std::int32_t motion, bool skippable) {
    const Target target(type, id, motion);
    if (!Check(call, target) || !FindMotion(target)) {
        return call.Next();
    }
    TRY(call.Wait(std::make_unique<MotionWait>(target, skippable), PollMotion));
    call.runAgain = ScenarioIsSkipping() || !TheSystemInf.IsScreenEffectEnabled();
    return S_OK;
}

constexpr ScriptCommand Commands[] = {
    Command<Move>(148, "object-move"),
    Command<Fade>(149, "object-fade"),
    Command<WaitForMotion>(150, "object-motion-wait"),
};

}  // namespace

std::span<const ScriptCommand> ObjectMotionCommands() {
    return Commands;
}
