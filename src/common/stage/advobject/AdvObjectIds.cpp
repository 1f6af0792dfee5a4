#include "advobject/AdvObjectIds.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "app/Log.h"

namespace {

struct Type {
    std::u16string_view name;
    std::uint32_t idOffset;
    std::uint32_t first;  ///< Of the objects that number 0 addresses.
    std::uint32_t end;
    std::uint32_t baseOrder;
};

constexpr Type Types[] = {
    {u"native", 0, 1, 0xFFFFFFF1, 0},
    {u"bg", 0, 1, 11, 0},
    {u"bustup", 10, 11, 111, 0x4000000},
    {u"filter", 110, 111, 121, 0x6000000},
    {u"environment", 120, 121, 131, 0xFE000000},
};

constexpr std::array<std::uint32_t, 5> LayerFlags{0, 0, AdvObjectBustupLayer, AdvObjectFilterLayer,
                                                  AdvObjectEnvironmentLayer};

}  // namespace

std::u16string_view AdvObjectTypeName(std::uint32_t type) {
    return type < std::size(Types) ? Types[type].name : u"unknown";
}

std::uint32_t AdvObjectMakeId(std::uint32_t type, std::uint32_t localId) {
    return type < std::size(Types) ? localId + Types[type].idOffset : AdvObjectNoId;
}

bool AdvObjectIdRange(std::uint32_t type, std::uint32_t& first, std::uint32_t& end) {
    if (type >= std::size(Types)) {
        LogFail(E_INVALIDARG);
        return false;
    }
    first = Types[type].first;
    end = Types[type].end;
    return true;
}

std::uint32_t AdvObjectTypeBaseOrder(std::uint32_t type, std::uint32_t defaultType) {
    if (defaultType == 0 || defaultType >= std::size(Types) || type >= std::size(Types)) {
        LogFail(E_INVALIDARG);
        return 0;
    }
    return Types[type != 0 ? type : defaultType].baseOrder;
}

std::uint32_t AdvObjectLayerOrder(std::uint32_t flags) {
    const auto type = std::find(LayerFlags.begin() + 1, LayerFlags.end(), flags & AdvObjectLayerMask);
    return Types[type - LayerFlags.begin()].baseOrder;  // each layer has its type
}

std::uint32_t AdvObjectLayerFlag(std::uint32_t layer, std::uint32_t defaultLayer) {
    if (layer >= LayerFlags.size()) {
        LogFail(E_INVALIDARG);
        return 0;
    }
    return LayerFlags[layer != 0 ? layer : defaultLayer];
}

std::uint32_t AdvObjectHAlignFlag(std::uint32_t align) {
    return align == 1 ? AdvObjectCentre : align == 2 ? AdvObjectRight : AdvObjectLeft;
}

std::uint32_t AdvObjectVAlignFlag(std::uint32_t align) {
    return align == 1 ? AdvObjectMiddle : align == 2 ? AdvObjectBottom : AdvObjectTop;
}
