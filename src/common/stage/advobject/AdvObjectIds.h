// The pictures of the story's stage are addressed by a type and a number within it, from 1 on.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/Result.h"

enum class AdvObjectType : std::uint8_t { Native = 0, Background = 1, Bustup = 2, Filter = 3, Environment = 4 };

/// "unknown" for a number that is no type.
std::u16string_view AdvObjectTypeName(std::uint32_t type);

/// The object manager's key; AdvObjectNoId for a number that is no type.
inline constexpr std::uint32_t AdvObjectNoId = 0xFFFFFFFF;
std::uint32_t AdvObjectMakeId(std::uint32_t type, std::uint32_t localId);
/// The keys of all objects of a type; for Native those of all types. False for a number that is no type.
bool AdvObjectIdRange(std::uint32_t type, std::uint32_t& first, std::uint32_t& end);

/// The draw priority at which a type's layer begins. Effects use it, too, to get between the layers. Type 0 means the
/// default, which can't be 0 itself. 0 and a line in the log for a wrong number.
std::uint32_t AdvObjectTypeBaseOrder(std::uint32_t type, std::uint32_t defaultType);
/// The same for the layer that an object's flags name.
std::uint32_t AdvObjectLayerOrder(std::uint32_t flags);

enum AdvObjectFlags : std::uint32_t {
    AdvObjectLeft = 0,
    AdvObjectCentre = 0x1,
    AdvObjectRight = 0x2,
    AdvObjectOriginX = 0x3,  ///< Its SObjectParam::originPoint lies on its position.
    AdvObjectTop = 0,
    AdvObjectMiddle = 0x4,
    AdvObjectBottom = 0x8,
    AdvObjectOriginY = 0xC,
    AdvObjectAnchorMask = 0xF,

    AdvObjectBustupLayer = 0x10,
    AdvObjectFilterLayer = 0x20,
    AdvObjectEnvironmentLayer = 0x30,
    AdvObjectLayerMask = 0x30,

    AdvObjectVisible = 0x100,
    AdvObjectReuse = 0x200,  ///< Lets CreateObject return an object that has the id already.
    AdvObjectNotSaved = 0x400,
    AdvObjectClipped = 0x800,
    AdvObjectTrimX = 0x1000,  ///< The outermost column on both sides isn't drawn.
    AdvObjectTrimY = 0x2000,
};

/// Layers as commands count them, 1 to 4; 0 means the default. Above 4: the first one, and a line in the log.
std::uint32_t AdvObjectLayerFlag(std::uint32_t layer, std::uint32_t defaultLayer);
/// 0 left, 1 centre, 2 right.
std::uint32_t AdvObjectHAlignFlag(std::uint32_t align);
/// 0 top, 1 middle, 2 bottom.
std::uint32_t AdvObjectVAlignFlag(std::uint32_t align);
