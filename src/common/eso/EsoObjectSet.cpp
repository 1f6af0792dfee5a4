// The command that puts objects on the stage.
#include <algorithm>

#include "EsoPlayState.h"
#include "app/Log.h"

bool EsoIsEnabled(std::uint32_t flags, std::int32_t mode, std::int32_t variants) {
    constexpr std::int32_t Mode1 = 1, Variant1 = 1, Variant2 = 2, Variant4 = 4;
    if ((flags & EsoFlag::NeedsMode) && !(mode & Mode1)) {
        return false;
    }
    const bool isOfVariant = ((flags & EsoFlag::Variant1) && (variants & Variant1)) ||
                             ((flags & EsoFlag::Variant2) && (variants & Variant2)) ||
                             ((flags & EsoFlag::Variant4) && (variants & Variant4));
    return isOfVariant || !(flags & EsoFlag::AnyVariant);
}

namespace {

/// Under the parent, or where all objects of the layer are. When two name each other as parent, one of them has none.
void Link(SEsoContext& context, SEsoObjectSet& set, CTest3DObject& top) {
    CTest3DObject& object = *context.Object();
    CTest3DObject* const parent =
        set.parent < 0 ? nullptr : EsoFillSlot(context.slots[static_cast<std::size_t>(set.parent)]);
    object.hasFileParent = parent && object.SetBaseObject(*parent);
    object.inheritsColor = !object.hasFileParent;
    if (!object.hasFileParent) {
        set.parent = -1;
        object.SetBaseObject(top);
    }
    object.SetDrawParent(top);
}

EsoBlend BlendOf(const SEsoObjectSet& set) {
    return set.blendBits & 1 ? EsoBlend::Add : set.blendBits & 2 ? EsoBlend::Normal1 : EsoBlend::Normal;
}

bool IsPlaying(const SEsoContext& context, std::size_t layer) {
    const SEsoNestedRun* run = context.run;
    while (run && run->layer != layer) {
        run = run->outer;
    }
    return run || layer == context.set.file.played;
}

SEsoNestedRun* FindRun(SEsoContext& context) {
    auto& runs = context.set.runs;
    const auto found = std::ranges::find_if(runs, [&](const std::unique_ptr<SEsoNestedRun>& run) {
        return run->command == &context.command && run->outer == context.run;
    });
    if (found != runs.end()) {
        return found->get();
    }
    if (runs.size() < SEsoLayerSet::NestedLimit) {
        return runs.emplace_back(std::make_unique<SEsoNestedRun>()).get();
    }
    if (!std::exchange(context.set.limitWasLogged, true)) {
        LogFail(E_OUTOFMEMORY);
    }
    return nullptr;
}

void StartNestedLayer(SEsoContext& context, const SEsoObjectSet& set) {
    CTest3DObject& object = *context.Object();
    object.blend = BlendOf(set);
    object.isNestedRoot = true;
    object.isActive = object.isVisible = false;
    if (set.nestedLayer < 0 || IsPlaying(context, static_cast<std::size_t>(set.nestedLayer))) {
        return;
    }
    const auto layer = static_cast<std::size_t>(set.nestedLayer);
    object.SetSize(static_cast<float>(context.set.file.layers[layer].width),
                   static_cast<float>(context.set.file.layers[layer].height));
    SEsoNestedRun* const run = FindRun(context);
    if (!run) {
        return;
    }
    run->command = &context.command;
    run->outer = context.run;
    run->root = context.slot;
    run->layer = layer;
    run->startFrame = set.nestedStart;
    run->endFrame = set.nestedEnd;
    run->appearFrame = set.appearFrame;
    if (!run->slots) {
        run->slots = std::make_unique<SEsoSlots>();
    }
}

void SplitObject(SEsoContext& context, const SEsoObjectSet& set) {
    constexpr std::int32_t AnyMode = 7, SecondMode = 2;
    SEsoSplit& split = context.play.split;
    const bool isFirst = (set.flags & (EsoFlag::Split4 | EsoFlag::Split8)) && (context.play.mode & AnyMode);
    const bool isSecond = (set.flags & EsoFlag::Split10) && (context.play.mode & SecondMode);
    if (!isFirst && !isSecond) {
        return;
    }
    split.kind = isFirst ? SEsoSplit::Kind::First : SEsoSplit::Kind::Second;
    split.object = context.Object();
    if (split.extra) {
        return;
    }
    split.extra = EsoGetNewObject();
    for (EsoObject& companion : split.companions) {
        companion = EsoGetNewObject();
        if (companion) {
            companion->SetParent(*context.set.root);
        }
    }
}

void MakeColoredQuad(SEsoContext& context, const SEsoObjectSet& set) {
    constexpr std::uint32_t DoubledInSpace = 4;
    CTest3DObject& object = *context.Object();
    const auto width = static_cast<float>(set.width), height = static_cast<float>(set.height);
    object.SetColor(set.color);
    object.RemoveTexture();
    context.slot->picture = nullptr;
    if (set.blendBits & DoubledInSpace) {
        object.quad.SetCorners(-width, -height, width, height);
    } else {
        object.quad.SetCorners(-width / 2, height / 2, width / 2, -height / 2);
        object.isScreenObject = true;
    }
    object.matrix.SetPosition({});
    object.combine = EsoCombine::Color;
    object.pass = set.flags & EsoFlag::QuadInPass1 ? 1 : object.pass;
}

void NoteFlags(SEsoContext& context, const SEsoObjectSet& set) {
    constexpr std::uint32_t Markers = EsoFlag::Marker1 | EsoFlag::Marker2 | EsoFlag::Marker3;
    constexpr std::uint32_t Events = Markers | EsoFlag::Event11 | EsoFlag::Event18 | EsoFlag::Event19 |
                                     EsoFlag::NoSkip | EsoFlag::Event22 | EsoFlag::Event23;
    CTest3DObject& object = *context.Object();
    context.play.events |= set.flags & Events;
    if (set.flags & Markers) {
        context.slot->marker = set.flags & Markers;
    }
    if (set.flags & EsoFlag::Center) {
        context.play.center = &object;
    }
    if (set.flags & EsoFlag::Shadow) {
        context.slot->awaitsShadow = !object.GetShadow();
    }
    if (set.flags & EsoFlag::TestsDepth) {
        object.testsDepth = true;
    }
}

void SetNestedObject(SEsoContext& context, SEsoObjectSet& set) {
    CTest3DObject& object = *context.Object();
    CTest3DObject& root = *context.run->root->object;
    Link(context, set, root);
    if (!object.GetTexture()) {
        root.ShowPictureOf(object);
    }
    object.blend = root.blend;
    object.isScreenObject = object.isScreenObject || root.isScreenObject;
    object.pass = root.pass == 1 ? 1 : object.pass;
    object.testsDepth = object.testsDepth || root.testsDepth;
}

void SetObject(SEsoContext& context, SEsoObjectSet& set) {
    CTest3DObject& object = *context.Object();
    object.blend = BlendOf(set);
    object.isActive = true;
    NoteFlags(context, set);
    SplitObject(context, set);
    if (set.type == EsoObjectType::ColoredQuad) {
        MakeColoredQuad(context, set);
    }
    if (set.type == EsoObjectType::Camera) {
        context.slot->camera = set.camera;
        context.play.cameras.Add(set.camera, set.cameraWeight, object, context.play.scene.camera);
    }
    object.SetSize(static_cast<float>(set.width), static_cast<float>(set.height));
    if (set.flags & (EsoFlag::OnScreen | EsoFlag::OnScreenInPass1)) {
        object.isScreenObject = true;
    }
    if (set.flags & EsoFlag::OnScreenInPass1) {
        object.pass = 1;
    }
    if (EsoIsEnabled(set.flags, context.play.mode, context.play.variants)) {
        Link(context, set, *context.set.root);
    }
}

}  // namespace

void EsoSetObject(SEsoContext& context) {
    auto& set = std::get<SEsoObjectSet>(context.command.data);
    if (context.set.hasLooped) {
        return;
    }
    if (set.type == EsoObjectType::SoundSource) {
        context.slot->makesSounds = EsoIsEnabled(set.flags, context.play.mode, context.play.variants);
        return;
    }
    if (context.run) {
        SetNestedObject(context, set);
    } else {
        SetObject(context, set);
    }
    if (set.type == EsoObjectType::NestedLayer) {
        StartNestedLayer(context, set);
    }
}
