// What each kind of command does, once in every frame of its time.
#include <algorithm>
#include <array>
#include <cmath>

#include "EsoPlayState.h"
#include "app/Log.h"
#include "direct3d/Direct3DX.h"

namespace {

// Values between the command's keys.

D3DVECTOR Value(const SEsoContext& context) {
    const auto& keys = std::get<SEsoKeys>(context.command.data);
    return keys.start + (keys.end - keys.start) * context.Fraction();
}

/// The short way round.
float Angle(float start, float end, float fraction) {
    return start + std::remainder(end - start, 360.0f) * fraction;
}

D3DVECTOR Angles(const SEsoContext& context) {
    const auto& [start, end] = std::get<SEsoKeys>(context.command.data);
    const float t = context.Fraction();
    return {Angle(start.x, end.x, t), Angle(start.y, end.y, t), Angle(start.z, end.z, t)};
}

D3DVECTOR PointOfPath(const SEsoContext& context) {
    const SEsoCommand& command = context.command;
    return std::get<SEsoPath>(context.command.data)
        .At(context.frame - command.startFrame, command.endFrame - command.startFrame);
}

// Layers have their origin at the top left corner, y downward.

void MoveTo(SEsoContext& context, const D3DVECTOR& point) {
    CTest3DObject& object = *context.Object();
    const float left = object.hasFileParent ? 0 : context.halfWidth,
                top = object.hasFileParent ? 0 : context.halfHeight;
    const D3DVECTOR position = object.isScreenObject ? D3DVECTOR{point.x - left, point.y - top, 1}
                                                     : D3DVECTOR{point.x - left, top - point.y, point.z};
    object.matrix.SetPosition(position);
    if (&object != context.play.split.object) {
        return;
    }
    context.play.split.position = position;
    for (const EsoObject& companion : context.play.split.companions) {
        if (const CTreeObjectLink* const attached = companion ? companion->transformLink.FirstChild() : nullptr) {
            attached->Owner().matrix.SetPosition(position);
        }
    }
}

void PutPivot(SEsoContext& context, const D3DVECTOR& point) {
    CTest3DObject& object = *context.Object();
    const float x = point.x - object.GetHalfWidth(), y = point.y - object.GetHalfHeight();
    if (!context.play.keepsPivots) {
        object.matrix.SetPivot(object.isScreenObject ? D3DVECTOR{x, y, 0} : D3DVECTOR{x, -y, point.z});
    }
}

void Position(SEsoContext& context) {
    MoveTo(context, Value(context));
}
/// A path that began before the animation did moves nothing.
void PositionPath(SEsoContext& context) {
    if (context.command.startFrame >= 0) {
        MoveTo(context, PointOfPath(context));
    }
}
void Pivot(SEsoContext& context) {
    PutPivot(context, Value(context));
}
void PivotPath(SEsoContext& context) {
    PutPivot(context, PointOfPath(context));
}
void Scale(SEsoContext& context) {
    constexpr float Percent = 0.01f;
    context.Object()->matrix.SetScale(Value(context) * Percent);
}
void BaseRotation(SEsoContext& context) {
    const D3DVECTOR angles = Angles(context);
    context.Object()->matrix.SetBaseRotation({-angles.x, angles.y, -angles.z});
}

template <float D3DVECTOR::*Axis, int Sign>
void Rotate(SEsoContext& context) {
    CTest3DObject* object = context.Object();
    if (object == context.play.split.object && Axis != &D3DVECTOR::z) {
        const EsoObject& extra = context.play.split.extra;
        const CTreeObjectLink* const attached = extra ? extra->transformLink.FirstChild() : nullptr;
        if (!attached) {
            return;
        }
        object = &attached->Owner();
    }
    D3DVECTOR rotation = object->matrix.GetRotation();
    rotation.*Axis = Value(context).x * Sign;
    object->matrix.SetRotation(rotation);
}

// Cameras. Each object that is one has a view of its own; the scene's camera follows the chosen one.

void Camera(SEsoContext& context) {
    const EsoKind kind = context.command.kind;
    const bool isAngle = kind >= EsoKind::CameraRoll && kind <= EsoKind::CameraBaseAngles;
    const D3DVECTOR value = isAngle ? Angles(context) : Value(context);
    EsoMoveCamera(context.play.cameras.Get(context.slot->camera), kind, value, context.halfWidth, context.halfHeight);
    if (context.Object() != context.play.cameras.GetTarget()) {
        return;
    }
    CEsoCamera& live = context.play.scene.camera;
    if (kind != EsoKind::CameraAt) {
        live.SetDirectControl(false);
    }
    live.SetMirror(context.play.isMirrored);
    EsoMoveCamera(live, kind, value, context.halfWidth, context.halfHeight);
}

void CameraShake(SEsoContext& context) {
    if (context.IsAtStart()) {
        const auto& shake = std::get<SEsoShakeData>(context.command.data);
        const std::int32_t length = shake.endFrame - context.command.startFrame + 1;
        context.play.scene.camera.SetShake({shake.interval, shake.x, shake.y, shake.z, length});
    }
}

// Pictures.

/// An object of a nested layer is seen through the layer's root.
void ShowInNestedLayer(SEsoContext& context) {
    CTest3DObject& object = *context.Object();
    CTest3DObject& root = *context.run->root->object;
    if (object.GetTexture()) {
        root.ShowPictureOf(object);
    }
    if (CTest3DObject* const shadow = root.GetShadow()) {
        shadow->isVisible = true;
    }
    context.play.lastShown = &root;
}

void Texture(SEsoContext& context) {
    if (context.set.hasLooped && context.set.keepsPictures) {
        return;
    }
    CTest3DObject& object = *context.Object();
    SEsoSlot& shadowOwner = context.run ? *context.run->root : *context.slot;
    if (context.slot->picture != &context.command) {
        const auto& name = std::get<std::u16string>(context.command.data);
        const std::shared_ptr<CTestTexture> texture =
            TheEsoTextures.Get(context.play.archive, name, context.play.textureOwner);
        if (!texture) {
            return;
        }
        MayFail(texture->Load());
        object.ShowTexture(texture);
        context.slot->picture = &context.command;
        if (context.run && !shadowOwner.object->GetTexture()) {
            shadowOwner.object->ShowPictureOf(object);
        }
    }
    const auto edge = static_cast<float>(object.GetTexture()->GetEdge());
    object.SetSize(edge, edge);
    object.combine = EsoCombine::Both;
    if (std::exchange(shadowOwner.awaitsShadow, false)) {
        shadowOwner.object->CastShadow(*context.set.shadows);
    }
}

void Alpha(SEsoContext& context) {
    constexpr float Opaque = 100;
    const float alpha = Value(context).x;
    context.Object()->SetAlpha(alpha / Opaque);
    if (context.run && context.Object()->isVisible && alpha >= Opaque) {
        ShowInNestedLayer(context);
    }
}

void Visible(SEsoContext& context) {
    CTest3DObject& object = *context.Object();
    const bool isShown = std::get<bool>(context.command.data);
    object.isVisible = isShown && !object.isNestedRoot;
    if (CTest3DObject* const shadow = object.GetShadow()) {
        shadow->isVisible = isShown;
        shadow->isActive = object.isNestedRoot ? shadow->isActive : object.isActive;
    }
    if (isShown) {
        context.play.lastShown = &object;
    }
    if (!context.run) {
        return;
    }
    if (context.run->IsFirstFrame(context.frame)) {  // what was shown last is seen, whatever the order of the commands
        const auto shownFor = static_cast<std::uint32_t>(context.frame - context.command.startFrame);
        if (shownFor >= context.run->shownFor) {
            return;
        }
        context.run->shownFor = shownFor;
    }
    if (object.isVisible) {
        ShowInNestedLayer(context);
    }
}

// Sounds.

void SoundLoad(SEsoContext& context) {
    const auto& name = std::get<std::u16string>(context.command.data);
    if (!context.slot->sound || context.slot->sound->GetName() != name) {
        context.slot->sound = TheEsoSounds.Get(name);
    }
}

/// Only objects of the type SoundSource make sounds, if they take part.
void SoundPlay(SEsoContext& context) {
    const SEsoSlot& slot = *context.slot;
    if (slot.makesSounds && slot.sound && !context.play.isSkipping && !context.play.isMuted) {
        slot.sound->Play();
    }
}

void SoundStopAll(SEsoContext&) {
    TheEsoSounds.StopAll();
}

// What the owner hears of.

void Marker(SEsoContext& context) {
    SEsoPlayState& play = context.play;
    if (!context.IsAtStart()) {
        return;
    }
    if (context.Object() == play.split.object) {
        constexpr std::int32_t SecondMode = 2;
        const auto awaited = play.mode == SecondMode ? SEsoSplit::Kind::Second : SEsoSplit::Kind::First;
        play.isMarkerReached = play.isMarkerReached || play.split.kind == awaited;
    } else if (play.cameras.Has(*context.Object(), play.cameras.GetFirst())) {
        play.cameras.Choose(play.scene.camera);
    } else {
        play.events |= context.slot->marker;
    }
}

void Offset(SEsoContext& context) {
    if (context.IsAtStart()) {
        context.play.offset = std::get<D3DVECTOR>(context.command.data);
    }
}

using Handler = void (*)(SEsoContext&);

constexpr std::array<Handler, EsoKindCount> MakeHandlers() {
    constexpr std::pair<EsoKind, Handler> Rows[] = {
        {EsoKind::ObjectSet, EsoSetObject},
        {EsoKind::Texture, Texture},
        {EsoKind::Position, Position},
        {EsoKind::PositionPath, PositionPath},
        {EsoKind::Scale, Scale},
        {EsoKind::RotateZ, Rotate<&D3DVECTOR::z, -1>},
        {EsoKind::Alpha, Alpha},
        {EsoKind::RotateX, Rotate<&D3DVECTOR::x, -1>},
        {EsoKind::RotateY, Rotate<&D3DVECTOR::y, 1>},
        {EsoKind::BaseRotation, BaseRotation},
        {EsoKind::CameraAt, Camera},
        {EsoKind::CameraAtPath, Camera},
        {EsoKind::CameraEye, Camera},
        {EsoKind::CameraEyePath, Camera},
        {EsoKind::CameraRoll, Camera},
        {EsoKind::CameraPitch, Camera},
        {EsoKind::CameraYaw, Camera},
        {EsoKind::CameraBaseAngles, Camera},
        {EsoKind::CameraZoom, Camera},
        {EsoKind::SoundPlay, SoundPlay},
        {EsoKind::SoundStopAll, SoundStopAll},
        {EsoKind::SoundLoad, SoundLoad},
        {EsoKind::Visible, Visible},
        {EsoKind::Pivot, Pivot},
        {EsoKind::PivotPath, PivotPath},
        {EsoKind::Marker, Marker},
        {EsoKind::CameraShake, CameraShake},
        {EsoKind::Offset, Offset},
    };
    std::array<Handler, EsoKindCount> handlers{};
    for (const auto& [kind, handler] : Rows) {
        handlers[static_cast<std::size_t>(kind)] = handler;
    }
    return handlers;
}

constexpr std::array<Handler, EsoKindCount> Handlers = MakeHandlers();

/// These work without an object.
bool IsFree(EsoKind kind) {
    return kind == EsoKind::SoundStopAll || kind == EsoKind::CameraShake || kind == EsoKind::Offset;
}

bool NeedsOnlySlot(EsoKind kind) {
    return kind == EsoKind::SoundPlay || kind == EsoKind::SoundLoad;
}

}  // namespace

void EsoRunCommand(SEsoContext& context) {
    const EsoKind kind = context.command.kind;
    if (IsFree(kind) || (context.slot && (NeedsOnlySlot(kind) || context.Object()))) {
        Handlers[static_cast<std::size_t>(kind)](context);
    }
}
