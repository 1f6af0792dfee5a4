#include "skillinfo/ItemInfoCtrl.h"

#include <algorithm>

#include "GameTables.h"

namespace {

constexpr std::size_t NameLimit = 64;
constexpr std::array<std::int32_t, ContainerCount> AllContainers{StorageContainer, SpareContainer, BagContainer};
constexpr std::array<std::int32_t, 2> SearchedContainers{BagContainer, StorageContainer};

bool IsContainer(std::int32_t container) {
    return container >= 0 && container < ContainerCount;
}

/// The one container that is meant, or all of `any`.
std::span<const std::int32_t> Meant(const std::int32_t& container, std::span<const std::int32_t> any) {
    return IsContainer(container) ? std::span(&container, 1) : any;
}

HRESULT WriteCount(CLsBinary2& out, std::size_t count) {
    out.ResetCrc();
    TRY(out.WriteNumbers(static_cast<std::int32_t>(count)));
    return out.WriteCrc();
}

HRESULT ReadCount(CLsBinary2& in, std::int32_t& count) {
    in.ResetCrc();
    TRY(in.ReadNumbers(count));
    return in.CheckCrc();
}

}  // namespace

CItemInfo* CItemInfoCtrl::Find(std::int32_t container, std::u16string_view name, std::int32_t index,
                               bool skipUnidentified) const {
    for (const std::int32_t place : Meant(container, SearchedContainers)) {
        for (const auto& [key, item] : Stacks(place).Equal(name)) {
            if ((index < 0 || item->uniqueIndex == index) && !(skipUnidentified && item->IsUnidentified())) {
                return item;
            }
        }
    }
    return nullptr;
}

CItemInfo* CItemInfoCtrl::FindById(std::int32_t container, std::int32_t index, bool skipUnidentified) const {
    for (const std::int32_t place : Meant(container, SearchedContainers)) {
        for (const auto& [key, item] : Stacks(place)) {
            if (item->uniqueIndex == index && !(skipUnidentified && item->IsUnidentified())) {
                return item;
            }
        }
    }
    return nullptr;
}

void CItemInfoCtrl::SetBagLevel(int level) {
    m_bagLevel = std::clamp(level, 0, MaxBagLevel);
}

int CItemInfoCtrl::GetFreeRoom(const CItemInfo& item, std::int32_t container) const {
    if (!IsContainer(container)) {
        LogFail(E_INVALIDARG);
        return -1;
    }
    if (container == item.container) {
        return CItemInfo::StackLimit - item.count;
    }
    const CItemInfo* const there = FindTarget(item, container);
    return item.GetLimit(container) - (there ? there->equippedCount + there->count : 0);
}

CItemInfo& CItemInfoCtrl::AddStack(std::shared_ptr<CItemInfo> item, std::int32_t container) {
    item->container = container;
    if (IsUnique(item->uniqueIndex)) {
        m_uniqueUsed.set(static_cast<std::size_t>(item->uniqueIndex - CItemInfo::FirstUniqueIndex));
    }
    m_containers[static_cast<std::size_t>(container)].Add(item->GetKey(), item.get());
    return *m_stacks.emplace_back(std::move(item));
}

std::optional<std::int32_t> CItemInfoCtrl::FindFreeIndex() const {
    for (std::size_t n = 0; n < UniqueIndexCount; ++n) {
        if (!m_uniqueUsed[n]) {
            return CItemInfo::FirstUniqueIndex + static_cast<std::int32_t>(n);
        }
    }
    return std::nullopt;
}

CItemInfo& CItemInfoCtrl::AddNew(std::shared_ptr<CItemInfo> item, bool unidentified, int count,
                                 std::int32_t container) {
    if (unidentified) {
        item->SetUnidentified(true);
    }
    CItemInfo& added = AddStack(std::move(item), container);
    added.AddCount(count);
    CountObtained(added, count);
    return added;
}

void CItemInfoCtrl::CountObtained(const CItemInfo& item, int units) {
    m_obtained[std::u16string(item.data.name)] += units;
    if (item.unjudgeName) {
        m_obtained[std::u16string(item.unjudgeName->name)] += units;
    }
}

HRESULT CItemInfoCtrl::AddItemByName(std::u16string_view name, bool unidentified, int count, CItemInfo** out,
                                     std::int32_t container) {
    const SItemData* const define = TheGameTables().items.Find(name);
    if (!define || count < 1 || !IsContainer(container)) {
        return LogFail(define ? E_INVALIDARG : E_FAIL);
    }
    CItemInfo* item = Find(container, name, define->id, true);
    if (item && !(unidentified && item->unjudgeName)) {
        item->AddCount(count);
        CountObtained(*item, count);
    } else {
        auto added = std::make_shared<CItemInfo>();
        added->InitFromDefine(*define, CItemInfo::Stacks);
        item = &AddNew(std::move(added), unidentified, count, container);
    }
    if (out) {
        *out = item;
    }
    return S_OK;
}

HRESULT CItemInfoCtrl::AddUniqueItemByName(std::u16string_view name, bool unidentified, CItemInfo** out,
                                           std::int32_t container) {
    const SItemData* const define = TheGameTables().items.Find(name);
    if (!define || !IsContainer(container)) {
        return LogFail(define ? E_INVALIDARG : E_FAIL);
    }
    return AddUnique([define](CItemInfo& item, std::int32_t index) { item.InitFromDefine(*define, index); },
                     unidentified, out, container);
}

HRESULT CItemInfoCtrl::AddSkillItem(CSkillInfo& skill, bool unidentified, CItemInfo** out, std::int32_t container) {
    if (!skill.IsRandom() || !IsContainer(container)) {
        return LogFail(E_INVALIDARG);
    }
    return AddUnique([&skill](CItemInfo& item, std::int32_t index) { item.InitFromSkill(skill, index); }, unidentified,
                     out, container);
}

HRESULT CItemInfoCtrl::AddUnique(const std::function<void(CItemInfo& item, std::int32_t index)>& init,
                                 bool unidentified, CItemInfo** out, std::int32_t container) {
    CItemInfo* added = nullptr;
    if (const std::optional<std::int32_t> index = FindFreeIndex()) {
        auto item = std::make_shared<CItemInfo>();
        init(*item, *index);
        added = &AddNew(std::move(item), unidentified, 1, container);
    }
    if (out) {
        *out = added;
    }
    return S_OK;
}

HRESULT CItemInfoCtrl::MoveToContainer(CItemInfo& item, int units, std::int32_t container) {
    if (!IsContainer(container)) {
        return LogFail(E_INVALIDARG);
    }
    units = std::min<int>(units, item.count);
    if (container == item.container || units <= 0) {
        return S_OK;
    }
    CItemInfo* target = FindTarget(item, container);
    if (!target) {
        if (item.GetLimit(container) <= 0) {
            return S_FALSE;
        }
        auto moved = std::make_shared<CItemInfo>(item);
        moved->count = 0;
        moved->equippedCount = 0;
        target = &AddStack(std::move(moved), container);
    }
    const int before = target->count;
    target->AddCount(units);
    const int gained = target->count - before;
    item.SubCount(gained);
    return gained == units ? S_OK : S_FALSE;
}

CItemInfo* CItemInfoCtrl::EraseCurrent(CNameMap<CItemInfo>& stacks, CSkillInfoCtrl* skills) {
    CItemInfo& item = *stacks.GetCurrent();
    if (item.IsHeld()) {
        item.count = 0;
        item.equippedCount = 0;
        return stacks.GetNext();
    }
    CItemInfo* const next = stacks.RemoveCurrent();
    const auto place = std::ranges::find(m_stacks, &item, [](const auto& stack) { return stack.get(); });
    const std::shared_ptr<CItemInfo> erased = std::move(*place);
    m_stacks.erase(place);
    // A piece that moved has a stack in both containers for a while.
    if (IsUnique(item.uniqueIndex) && !HasOther(&CItemInfo::uniqueIndex, item)) {
        m_uniqueUsed.reset(static_cast<std::size_t>(item.uniqueIndex - CItemInfo::FirstUniqueIndex));
    }
    if (item.HasRandomSkill() && !HasOther(&CItemInfo::skill, item)) {
        item.skill->flags &= ~CSkillInfo::HeldByItem;
        if (skills) {
            skills->ReleaseSkill(item.skill->data.key, item.skill->data.id);
        }
    }
    return next;
}

void CItemInfoCtrl::EraseIf(std::int32_t container, CSkillInfoCtrl* skills,
                            const std::function<bool(const CItemInfo& item)>& condition) {
    for (const std::int32_t place : Meant(container, AllContainers)) {
        CNameMap<CItemInfo>& stacks = m_containers[static_cast<std::size_t>(place)];
        for (CItemInfo* item = stacks.GetAt(0); item;) {
            item = condition(*item) ? EraseCurrent(stacks, skills) : stacks.GetNext();
        }
    }
}

void CItemInfoCtrl::RemoveStack(CItemInfo& item, CSkillInfoCtrl* skills) {
    EraseIf(item.container, skills, [&item](const CItemInfo& other) { return &other == &item; });
}

HRESULT CItemInfoCtrl::DeleteItem(CItemInfo& item, CSkillInfoCtrl* skills) {
    if (item.equippedCount > 0) {
        return S_FALSE;
    }
    RemoveStack(item, skills);
    return S_OK;
}

void CItemInfoCtrl::DeleteEmptyStacks(std::int32_t container, CSkillInfoCtrl* skills) {
    EraseIf(container, skills, [](const CItemInfo& item) { return item.IsEmpty(); });
}

void CItemInfoCtrl::DeleteUnidentified(std::int32_t container, CSkillInfoCtrl& skills) {
    EraseIf(container, &skills, [](const CItemInfo& item) { return item.IsUnidentified(); });
}

void CItemInfoCtrl::MergeStacks(std::int32_t container, CSkillInfoCtrl* skills) {
    const auto canMerge = [](const CItemInfo& item) {  // single pieces have enchantments of their own
        return !item.IsUnidentified() && !IsUnique(item.uniqueIndex) && item.data.bagStackLimit >= 2;
    };
    for (const std::int32_t place : Meant(container, AllContainers)) {
        const CNameMap<CItemInfo>& stacks = Stacks(place);
        for (const auto& [name, item] : stacks) {
            if (!canMerge(*item)) {
                continue;
            }
            for (const auto& [sameName, other] : stacks.Equal(name)) {
                if (other == item || !canMerge(*other)) {
                    continue;
                }
                CItemInfo& from = other->equippedCount > 0 ? *item : *other;
                CItemInfo& to = other->equippedCount > 0 ? *other : *item;
                to.AddCount(std::exchange(from.count, std::int16_t{0}));
            }
        }
        DeleteEmptyStacks(place, skills);
    }
}

void CItemInfoCtrl::FlagSkillsOwned(CSkillInfoCtrl& skills) const {
    for (const std::shared_ptr<CItemInfo>& item : m_stacks) {
        if (item->HasRandomSkill()) {
            item->skill->flags |= CSkillInfo::HeldByItem;
        }
    }
    skills.DropUnheldSkills();
}

void CItemInfoCtrl::Reset() {
    m_bagLevel = 0;
    bagExtension = 0;
    for (CNameMap<CItemInfo>& stacks : m_containers) {
        stacks.RemoveAll();
    }
    m_stacks.clear();
    m_obtained.clear();
    m_uniqueUsed.reset();
}

HRESULT CItemInfoCtrl::Write(CLsBinary2& out) const {
    out.ResetCrc();
    TRY(out.WriteNumbers(std::int32_t{m_bagLevel}, bagExtension));
    TRY(out.WriteCrc());
    const auto isFull = [](const auto& entry) { return !entry.second->IsEmpty(); };
    for (const CNameMap<CItemInfo>& stacks : m_containers) {
        TRY(WriteCount(out, static_cast<std::size_t>(std::ranges::count_if(stacks, isFull))));
        for (const auto& [key, item] : stacks | std::views::filter(isFull)) {
            TRY(LogHr(item->Write(out)));
        }
    }
    TRY(WriteCount(out, m_obtained.size()));
    for (const auto& [name, count] : m_obtained) {
        out.ResetCrc();
        TRY(out.WriteStringW(name));
        TRY(out.WriteNumbers(count));
        TRY(out.WriteCrc());
    }
    return S_OK;
}

HRESULT CItemInfoCtrl::Read(CLsBinary2& in, CSkillInfoCtrl& skills) {
    Reset();
    const HRESULT hr = ReadAll(in, skills);
    if (Failed(hr)) {
        Reset();
        return LogHr(hr);
    }
    DeleteEmptyStacks(AnyContainer, nullptr);
    FlagSkillsOwned(skills);
    return S_OK;
}

HRESULT CItemInfoCtrl::ReadAll(CLsBinary2& in, const CSkillInfoCtrl& skills) {
    in.ResetCrc();
    std::int32_t level = 0, count = 0;
    TRY(in.ReadNumbers(level, bagExtension));
    TRY(in.CheckCrc());
    SetBagLevel(level);
    for (const std::int32_t container : AllContainers) {
        TRY(ReadCount(in, count));
        for (std::int32_t i = 0; i < count; ++i) {
            auto item = std::make_shared<CItemInfo>();
            const HRESULT hr = item->Read(in, skills);
            TRY(hr);
            if (hr == S_OK) {
                AddStack(std::move(item), container);
            }
        }
    }
    TRY(ReadCount(in, count));
    for (std::int32_t i = 0; i < count; ++i) {
        std::u16string name;
        std::int32_t units = 0;
        in.ResetCrc();
        TRY(in.ReadStringW(name, NameLimit));
        TRY(in.ReadNumbers(units));
        TRY(in.CheckCrc());
        m_obtained[name] = units;
    }
    return S_OK;
}

void CItemInfoCtrl::CopyFrom(const CItemInfoCtrl& other, const CSkillInfoCtrl& skills) {
    Reset();
    m_bagLevel = other.m_bagLevel;
    bagExtension = other.bagExtension;
    for (const CNameMap<CItemInfo>& stacks : other.m_containers) {
        for (const auto& [key, item] : stacks) {
            auto copy = std::make_shared<CItemInfo>(*item);
            if (item->HasRandomSkill()) {
                copy->skill = skills.FindOwn(item->skill);
                if (!copy->skill) {
                    continue;
                }
            }
            AddStack(std::move(copy), item->container);
        }
    }
}
