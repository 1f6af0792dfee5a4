// What an animation has on the stage while it plays, as its commands see it.
#pragma once

#include <algorithm>
#include <array>
#include <memory>
#include <vector>

#include "EsoFile.h"
#include "EsoFileCameras.h"
#include "EsoScene.h"
#include "EsoSound.h"

/// What an object id of the file stands for.
struct SEsoSlot {
    EsoObject object;
    std::shared_ptr<CEsoSound> sound;
    const SEsoCommand* picture = nullptr;  ///< The command whose picture the object has.
    std::uint32_t marker = 0;              ///< One of the marker flags.
    std::int32_t camera = 0;
    bool makesSounds = false;
    bool awaitsShadow = false;  ///< Its next picture casts one.
};

/// The last slot is for the commands of nested layers that name no object.
using SEsoSlots = std::array<SEsoSlot, EsoObjectIds + 1>;

/// A layer that plays inside another one, as the pictures of one of its objects. Frames are those of the played layer.
struct SEsoNestedRun {
    const SEsoCommand* command = nullptr;  ///< Which started it.
    SEsoNestedRun* outer = nullptr;        ///< The run that the command belongs to.
    SEsoSlot* root = nullptr;
    std::size_t layer = 0;
    std::int32_t startFrame = 0, endFrame = 0, appearFrame = 0;
    /// In its first frame: how many frames ago the object that is seen was shown. The latest one wins.
    std::uint32_t shownFor = 0;
    std::unique_ptr<SEsoSlots> slots;

    bool IsFirstFrame(std::int32_t localFrame) const { return localFrame == appearFrame - startFrame; }
};

/// One played layer with all that it has made.
struct SEsoLayerSet {
    static constexpr std::size_t NestedLimit = 110;

    SEsoFileData file;
    D3DVECTOR position;
    std::int32_t startFrame = 0;  ///< The player's frame in which it begins. Only CEsoSetPlay uses it.
    bool mirror = false;
    bool keepsPictures = true;  ///< A loop leaves pictures alone: their owner may have changed them.

    std::int32_t frame = 0;
    bool loops = false;
    bool hasLooped = false;
    bool keepsShown = false;  ///< Its last picture stays when it has ended.
    bool hasEnded = false;
    bool wasHidden = false;
    bool limitWasLogged = false;
    EsoObject root;
    EsoObject shadows;  ///< The parent of its shadows.
    std::unique_ptr<SEsoSlots> slots;
    std::vector<std::unique_ptr<SEsoNestedRun>> runs;

    /// Everything from `frame` on; the file and its place stay.
    void Reset();
    template <typename Function>
    void ForEachSlot(Function&& function) {
        if (slots) {
            std::ranges::for_each(*slots, function);
        }
        for (const std::unique_ptr<SEsoNestedRun>& run : runs) {
            std::ranges::for_each(*run->slots, function);
        }
    }
    void SetVisible(bool visible);
};

/// The object whose markers set isMarkerReached, which is BattleClipEvent::Damage in a battle. `kind` says in which
/// modes they do. What hangs below `companions` and `extra` moves along; so far nothing does.
struct SEsoSplit {
    enum class Kind : std::uint8_t { None, First, Second };

    CTest3DObject* object = nullptr;
    Kind kind = Kind::None;
    std::array<EsoObject, 5> companions;  ///< The first child of each moves with the object.
    EsoObject extra;                      ///< Its first child turns in place of the object.
    D3DVECTOR position;
};

struct SEsoPlayState {
    explicit SEsoPlayState(CEsoScene& playedIn) : scene(playedIn) {}

    CEsoScene& scene;
    std::u16string archive;  ///< Of the pictures.
    std::int32_t textureOwner = 0;

    std::int32_t mode = 0, variants = 0;  ///< Bits that switch objects on and off.
    bool isMirrored = false;
    bool isMuted = false;
    bool isSkipping = false;
    bool keepsPivots = false;  ///< The owner has placed pivots himself.

    std::uint32_t events = 0;  ///< Object and marker flags that the last update came across.
    bool isMarkerReached = false;
    D3DVECTOR offset;
    CTest3DObject* center = nullptr;
    CTest3DObject* lastShown = nullptr;
    SEsoSplit split;
    CEsoFileCameras cameras;
};

/// What one command works on.
struct SEsoContext {
    SEsoPlayState& play;
    SEsoLayerSet& set;
    SEsoNestedRun* run;  ///< Null in the played layer.
    SEsoSlots& slots;
    SEsoCommand& command;
    SEsoSlot* slot;  ///< Null for a command that names no object.
    std::int32_t frame;
    float halfWidth, halfHeight;  ///< Of the layer.

    CTest3DObject* Object() const { return slot ? slot->object.get() : nullptr; }
    /// How much of the command's time has passed, 0 to 1.
    float Fraction() const;
    bool IsAtStart() const { return frame == command.startFrame; }
};

/// Returns the slot's object, a new one if it had none; null when there are too many.
CTest3DObject* EsoFillSlot(SEsoSlot& slot);
void EsoRunCommand(SEsoContext& context);
void EsoSetObject(SEsoContext& context);  ///< The object-set command.
/// Whether an object with these flags takes part.
bool EsoIsEnabled(std::uint32_t flags, std::int32_t mode, std::int32_t variants);
