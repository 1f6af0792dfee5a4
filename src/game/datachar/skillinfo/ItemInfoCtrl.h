// All items of a game: the storage, the bag, and how many of each were ever found.
#pragma once

#include <algorithm>
#include <array>
#include <bitset>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/LsBinary2.h"
#include "app/NameMap.h"
#include "skillinfo/ItemInfo.h"

class CItemInfoCtrl {
public:
    static constexpr std::int32_t AnyContainer = -1;  ///< To look in: the bag, then the storage.
    static constexpr std::int32_t AnyIndex = -1;
    static constexpr std::size_t UniqueIndexCount = 1024;
    static constexpr int MaxBagLevel = 99;

    // Null when there is none. `name` is the key of a stack.
    CItemInfo* Find(std::int32_t container, std::u16string_view name, std::int32_t index = AnyIndex,
                    bool skipUnidentified = false) const;
    CItemInfo* FindById(std::int32_t container, std::int32_t index, bool skipUnidentified = false) const;
    CItemInfo* FindAny(std::u16string_view name, std::int32_t index = AnyIndex) const {
        return Find(AnyContainer, name, index);
    }
    /// The stack of this game state that corresponds to one of another state.
    CItemInfo* FindOwn(const CItemInfo& other) const {
        return Find(other.container, other.GetKey(), other.uniqueIndex);
    }
    /// The stack of a container that its units would join. Null when they need a new one, like all unidentified ones.
    CItemInfo* FindTarget(const CItemInfo& item, std::int32_t container) const {
        return item.IsUnidentified() ? nullptr : Find(container, item.GetKey(), item.uniqueIndex, true);
    }
    const CNameMap<CItemInfo>& Stacks(std::int32_t container) const {
        return m_containers.at(static_cast<std::size_t>(container));
    }

    int GetBagLevel() const { return m_bagLevel; }
    int GetBagCapacity() const { return 30 + 5 * m_bagLevel; }
    void SetBagLevel(int level);
    void AddBagLevel(int levels) { SetBagLevel(m_bagLevel + levels); }
    /// How many more units of a stack's item one stack in a container takes.
    int GetFreeRoom(const CItemInfo& item, std::int32_t container) const;

    // E_FAIL, with a line in the log, for an unknown name. `out` may be null.
    HRESULT AddItemByName(std::u16string_view name, bool unidentified, int count, CItemInfo** out,
                          std::int32_t container);
    /// A single piece. With all unique indices in use it succeeds and gives no stack.
    HRESULT AddUniqueItemByName(std::u16string_view name, bool unidentified, CItemInfo** out, std::int32_t container);
    /// An item that stands for a random skill; without a free unique index none, as above.
    HRESULT AddSkillItem(CSkillInfo& skill, bool unidentified, CItemInfo** out, std::int32_t container);

    /// S_FALSE when not all units moved.
    HRESULT MoveToContainer(CItemInfo& item, int units, std::int32_t container);

    // AnyContainer is all three here. Random skills that only a deleted item held are released in `skills`, if given.
    void RemoveStack(CItemInfo& item, CSkillInfoCtrl* skills);
    /// S_FALSE, and it stays, while somebody wears it.
    HRESULT DeleteItem(CItemInfo& item, CSkillInfoCtrl* skills);
    void DeleteEmptyStacks(std::int32_t container, CSkillInfoCtrl* skills);
    void DeleteUnidentified(std::int32_t container, CSkillInfoCtrl& skills);
    void MergeStacks(std::int32_t container, CSkillInfoCtrl* skills);

    /// Marks the random skills that items stand for; unidentified ones without an item are dropped.
    void FlagSkillsOwned(CSkillInfoCtrl& skills) const;
    void Reset();

    HRESULT Write(CLsBinary2& out) const;
    HRESULT Read(CLsBinary2& in, CSkillInfoCtrl& skills);
    /// Without the obtained counts. `skills` are already copied.
    void CopyFrom(const CItemInfoCtrl& other, const CSkillInfoCtrl& skills);

    std::int32_t bagExtension = 0;  ///< Room that rented bags add.

private:
    static bool IsUnique(std::int32_t index) {
        const std::int64_t place = std::int64_t{index} - CItemInfo::FirstUniqueIndex;
        return place >= 0 && place < std::int64_t{UniqueIndexCount};
    }
    std::optional<std::int32_t> FindFreeIndex() const;
    /// Whether one of the stacks has the same value there as `item`, which isn't among them any more.
    bool HasOther(auto CItemInfo::*member, const CItemInfo& item) const {
        return std::ranges::any_of(m_stacks, [&](const auto& other) { return (*other).*member == item.*member; });
    }
    CItemInfo& AddStack(std::shared_ptr<CItemInfo> item, std::int32_t container);
    CItemInfo& AddNew(std::shared_ptr<CItemInfo> item, bool unidentified, int count, std::int32_t container);
    HRESULT AddUnique(const std::function<void(CItemInfo& item, std::int32_t index)>& init, bool unidentified,
                      CItemInfo** out, std::int32_t container);
    void CountObtained(const CItemInfo& item, int units);
    /// Erases the stack at the container's cursor, and returns the next one. A stack that is held only loses its units.
    CItemInfo* EraseCurrent(CNameMap<CItemInfo>& stacks, CSkillInfoCtrl* skills);
    void EraseIf(std::int32_t container, CSkillInfoCtrl* skills,
                 const std::function<bool(const CItemInfo& item)>& condition);
    HRESULT ReadAll(CLsBinary2& in, const CSkillInfoCtrl& skills);

    int m_bagLevel = 0;
    std::array<CNameMap<CItemInfo>, ContainerCount> m_containers;
    std::vector<std::shared_ptr<CItemInfo>> m_stacks;
    std::map<std::u16string, std::int32_t, std::less<>> m_obtained;  // units ever found, by name and unidentified name
    std::bitset<UniqueIndexCount> m_uniqueUsed;
};
