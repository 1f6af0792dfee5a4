// The item page with a full storage.
#include "ItemPageBench.h"

#include <cstdio>

#include "Bench.h"
#include "BenchGame.h"
#include "Counters.h"
#include "DataChar.h"
#include "GameTables.h"
#include "ItemWindow.h"
#include "app/InputPlus.h"
#include "app/ThreadWorker.h"
#include "directgraphics/Scene.h"

namespace {

constexpr int Stacks = 500, Frames = 100;
constexpr std::uint32_t FrameTime = 16;

struct SMenu {
    CStatusMenuResource resource;
    CBgRenderer background;
    StatusMenuMembers members{};
    bool byMouse = false;
    CNewAcquisitionItemList newItems;
    CNewAcquisitionSkillList newSkills;
    SStatusMenuContext context{.resource = resource,
                               .background = background,
                               .members = members,
                               .byMouse = byMouse,
                               .flags = StatusMenuFlag::StoragePage,
                               .newItems = newItems,
                               .newSkills = newSkills};

    HRESULT Load() {
        TRY(resource.StartLoad({}));
        HRESULT hr = S_FALSE;
        while (hr == S_FALSE) {
            TheThreadWorker.AccountFrameTime(FrameTime);
            hr = resource.PollLoad();
        }
        return Succeeded(hr) ? background.Create(resource.GetCommon(), false) : hr;
    }
};

HRESULT FillStorage() {
    TRY(LoadDataChar());
    for (int n = 0; n < Stacks; ++n) {
        TRY(GetItemInfoCtrl().AddUniqueItemByName(u"帆布斗篷", false, nullptr, StorageContainer));
    }
    return S_OK;
}

/// Microseconds of the fastest frame, and the allocations of an average one.
struct SCost {
    double time = 0;
    std::size_t allocations = 0;
};
SCost MeasureFrames(CItemWindow& page, std::uint64_t key) {
    std::size_t allocations = 0;
    double best = 1e30;
    for (int frame = 0; frame < Frames; ++frame) {
        MayFail(TheGraphics.Present());  // there a software driver fills the pixels
        const std::size_t before = AllocationsSoFar();
        best = std::min(best, BestOf(1, [&] {
                            StatusMenuPageEnd end = StatusMenuPageEnd::Open;
                            TheInput.ClearState();
                            TheInput.AddButtons(key, key, key, 0);
                            GsUIF::TheUIControl.Update(TheInput, 0, true);
                            MayFail(page.HandleInput(end));
                            MayFail(page.Update(FrameTime));
                            const CScene scene;
                            MayFail(page.Draw());
                        }));
        allocations += AllocationsSoFar() - before;
    }
    return {best * 1e6, allocations / Frames};
}

}  // namespace

std::string MeasureItemPage() {
    const BenchGame game;
    SMenu menu;
    if (!game.IsReady() || Failed(FillStorage()) || Failed(menu.Load())) {
        return "no drawing device, or no sample game";
    }
    CItemWindow page(menu.context);
    MayFail(page.Open(0));
    MeasureFrames(page, 0);  // it opens
    const SCost rest = MeasureFrames(page, 0), scrolling = MeasureFrames(page, Button::Down);
    GetItemInfoCtrl().Reset();
    ReleaseDataChar();
    char line[128];
    std::snprintf(line, sizeof line, "%.0f us a frame, %zu allocations; scrolling %.0f us", rest.time, rest.allocations,
                  scrolling.time);
    return line;
}
