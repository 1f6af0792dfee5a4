#include "direct3d/DrawList.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace direct3d {

namespace {

RECT Unite(const RECT& a, const RECT& b) {
    if (a.IsEmpty() || b.IsEmpty()) {
        return a.IsEmpty() ? b : a;
    }
    return RectUnion(a, b);
}

}  // namespace

RECT ViewportArea(const D3DVIEWPORT9& viewport) {
    return {static_cast<std::int32_t>(viewport.X), static_cast<std::int32_t>(viewport.Y),
            static_cast<std::int32_t>(viewport.X + viewport.Width),
            static_cast<std::int32_t>(viewport.Y + viewport.Height)};
}

std::size_t DrawList::NumberOf(const std::shared_ptr<Surface>& target) {
    const auto found = std::ranges::find(m_targets, target, &DrawnTarget::surface);
    const auto number = static_cast<std::size_t>(found - m_targets.begin());
    if (found == m_targets.end()) {
        m_targets.push_back({target});
    }
    return number;
}

std::uint64_t DrawList::VersionOf(const Image& image) const {
    for (std::size_t number = 0; number < m_targets.size(); ++number) {
        if (&m_targets[number].surface->GetImage() == &image) {
            return ~std::uint64_t{number};  // versions count up and never come so high
        }
    }
    return image.Version();
}

void DrawList::Add(Step step, const DeviceState& state, const void* vertices) {
    if (!m_isStateKnown || step.changes != 0) {
        m_states.push_back(state);
        m_isStateKnown = true;
    }
    step.state = m_states.size() - 1;
    step.firstByte = m_vertices.size();
    const auto* bytes = static_cast<const std::byte*>(vertices);
    m_vertices.insert(m_vertices.end(), bytes, bytes + std::size_t{step.vertexCount} * step.stride);
    m_steps.push_back(std::move(step));
}

void DrawList::Clear() {
    m_targets.clear();
    m_steps.clear();
    m_states.clear();
    m_isStateKnown = false;
    m_vertices.clear();
}

void DrawList::StopAwaiting() {
    for (const DrawnTarget& target : m_targets) {
        target.surface->GetImage().SetAwaited(false);
    }
}

void DrawList::MarkRun() {
    for (DrawnTarget& target : m_targets) {
        target.version = target.surface->GetImage().Version();
    }
    for (Step& step : m_steps) {
        step.textures = {};
        step.vertexBuffer.reset();
        step.indexBuffer.reset();
    }
}

bool DrawList::IsUntouched() const {
    return std::ranges::all_of(
        m_targets, [](const DrawnTarget& target) { return target.surface->GetImage().Version() == target.version; });
}

RECT DrawList::AreaOf(const Step& step) const {
    if (step.copying) {
        return step.copying->to;
    }
    const DeviceState& state = StateOf(step);
    const RECT viewport = ViewportArea(state.viewport);
    if (step.clearing.flags != 0 || step.kept.count != 0 || (state.fvf & D3DFVF_XYZRHW) == 0) {
        return viewport;
    }
    float left = static_cast<float>(viewport.right), top = static_cast<float>(viewport.bottom);
    float right = static_cast<float>(viewport.left), bottom = static_cast<float>(viewport.top);
    const std::byte* vertex = m_vertices.data() + step.firstByte;
    for (std::uint32_t index = 0; index < step.vertexCount; ++index, vertex += step.stride) {
        float at[2];
        std::memcpy(at, vertex, sizeof at);
        left = std::min(left, at[0]);
        top = std::min(top, at[1]);
        right = std::max(right, at[0]);
        bottom = std::max(bottom, at[1]);
    }
    // A pixel more on each side, for points and lines.
    const auto inside = [](float value, std::int32_t low, std::int32_t high) {
        return static_cast<std::int32_t>(std::clamp(value, static_cast<float>(low), static_cast<float>(high)));
    };
    return {inside(std::floor(left) - 1, viewport.left, viewport.right),
            inside(std::floor(top) - 1, viewport.top, viewport.bottom),
            inside(std::ceil(right) + 2, viewport.left, viewport.right),
            inside(std::ceil(bottom) + 2, viewport.top, viewport.bottom)};
}

bool DrawList::CoversAll() const {
    for (std::size_t number = 0; number < m_targets.size(); ++number) {
        // The first target's depths serve for all.
        const std::uint32_t needed = number == 0 ? D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER : D3DCLEAR_TARGET;
        const auto first = std::ranges::find(m_steps, number, &Step::target);
        if (first == m_steps.end() || (!first->copying && ((first->clearing.flags & needed) != needed ||
                                                           AreaOf(*first) != Target(number)->Area()))) {
            return false;
        }
    }
    return !m_steps.empty();
}

bool DrawList::IsSame(const Step& own, const DrawList& other, const Step& step) const {
    const std::size_t size = std::size_t{own.vertexCount} * own.stride;
    return own.clearing == step.clearing && own.copying == step.copying && own.target == step.target &&
           own.mode == step.mode && own.vertexCount == step.vertexCount && own.stride == step.stride &&
           own.versions == step.versions && own.kept == step.kept && StateOf(own) == other.StateOf(step) &&
           (size == 0 || std::memcmp(VerticesOf(own), other.VerticesOf(step), size) == 0);
}

bool DrawList::BeginsLike(const DrawList& other) const {
    if (!HasOneTarget() || !other.HasOneTarget() || m_targets[0].surface != other.m_targets[0].surface ||
        !CoversAll() || m_steps.size() > other.m_steps.size()) {
        return false;
    }
    for (std::size_t index = 0; index < m_steps.size(); ++index) {
        if (!IsSame(m_steps[index], other, other.m_steps[index])) {
            return false;
        }
    }
    return true;
}

RECT DrawList::Difference(const DrawList& other) const {
    if (!std::ranges::equal(m_targets, other.m_targets, {}, &DrawnTarget::surface, &DrawnTarget::surface)) {
        return Target(0)->Area();
    }
    const std::size_t shorter = std::min(m_steps.size(), other.m_steps.size());
    std::size_t first = 0;
    while (first < shorter && IsSame(m_steps[first], other, other.m_steps[first])) {
        ++first;
    }
    if (!HasOneTarget()) {
        const bool isSame = first == m_steps.size() && first == other.m_steps.size();
        return isSame ? RECT{} : Target(0)->Area();
    }
    if (first == 0) {
        return Unite(AreaOf(m_steps.front()), other.AreaOf(other.m_steps.front()));  // they clear everything
    }
    std::size_t ownEnd = m_steps.size(), otherEnd = other.m_steps.size();
    while (ownEnd > first && otherEnd > first && IsSame(m_steps[ownEnd - 1], other, other.m_steps[otherEnd - 1])) {
        --ownEnd;
        --otherEnd;
    }
    RECT area;
    const bool isPaired = ownEnd == otherEnd;
    for (std::size_t index = first; index < std::max(ownEnd, otherEnd); ++index) {
        if (isPaired && IsSame(m_steps[index], other, other.m_steps[index])) {
            continue;
        }
        area = index < ownEnd ? Unite(area, AreaOf(m_steps[index])) : area;
        area = index < otherEnd ? Unite(area, other.AreaOf(other.m_steps[index])) : area;
    }
    return area;
}

}  // namespace direct3d
