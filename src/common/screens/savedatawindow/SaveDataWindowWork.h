// The save screen itself: twelve pages of ten slots, and what the player does with them.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "animationcontrol/CircularBlinkMotion.h"
#include "directgraphics/GsSprite.h"
#include "directgraphics/Texture.h"
#include "pictures/STextureArray.h"
#include "savecontrol/LocalSave.h"
#include "savedatawindow/SaveDataContent.h"
#include "savedatawindow/SaveDataInfo2.h"
#include "savedatawindow/SaveDataWindow.h"
#include "savedatawindow/SaveDataWindowArt.h"
#include "tasksystem/TaskInfo.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/PolyWindow.h"

class CTWork_SaveDataWindow final : public ITaskWork, private GsUIF::IItemHandler {
public:
    /// `onBlack` is called when the screen is black and about to end.
    CTWork_SaveDataWindow(SSaveDataWindowParam& param, std::function<void()> onBlack)
        : m_param(param), m_onBlack(std::move(onBlack)) {}
    ~CTWork_SaveDataWindow() override;

    HRESULT Create(CTaskInfo& task);
    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

private:
    static constexpr std::int32_t SlotsOnPage = 10;
    static constexpr std::int32_t SlotRows = SlotsOnPage / 2;  ///< In two columns.
    static constexpr std::int32_t AutoPage = SaveArt::ManualPageCount;
    static_assert(SaveArt::ManualPageCount * SlotsOnPage == ManualSlotCount);
    static_assert(RotationSlotCount <= SlotsOnPage);

    enum class State : std::uint8_t { Opening, Greeting, Input, Asking, Closing, Darkening };

    // Ids of the buttons: the modes to change to, the slots of a page, the tabs of all pages, and the rest.
    enum Item : std::uint16_t {
        FirstMode = 0,
        FirstSlot = 2,
        FirstTab = FirstSlot + SlotsOnPage,
        QuitItem = FirstTab + SaveArt::PageCount,
        MenuItem,
        CloseItem,
        PreviousItem,
        NextItem,
        ItemCount,
    };
    static bool IsSlot(std::uint16_t id) { return id >= FirstSlot && id < FirstTab; }
    static bool IsTab(std::uint16_t id) { return id >= FirstTab && id < QuitItem; }

    // Setting up.
    void ChooseFirstSlot();
    HRESULT CheckParam() const;
    HRESULT LoadArt();
    HRESULT InitSlotInfos();
    HRESULT CreateItems();
    RECT GetItemRect(std::uint16_t id) const;
    bool HasItem(std::uint16_t id) const { return id >= FirstSlot || id < m_modes.size(); }
    void SetLinks();
    GsUIF::SItemLinks GetLinks(std::uint16_t id) const;

    // Pages and modes.
    bool IsManualPage() const { return m_page < AutoPage; }
    std::int32_t GetPageCount() const;
    std::int32_t GetPageAfter(std::int32_t steps) const;
    CSaveDataInfo2& GetRecord(std::int32_t position) {
        return m_records[static_cast<std::size_t>(m_page * SlotsOnPage + position)];
    }
    HRESULT RefreshPage();
    HRESULT RefreshSlot(std::int32_t position);
    HRESULT StartJobs();
    HRESULT PollJobs();
    void CancelJobs();
    void ChangePage(std::int32_t page);
    void ChangeMode(SaveWindowMode mode);
    void BuildModeList();

    // What the player does.
    void OnInput();
    bool OnNotify(GsUIF::CItem& items, const GsUIF::SItemNotify& notify) override;
    void OnNavigate(GsUIF::CItem& items, GsUIF::SItemNavigation& navigation) override;
    void OnFocusEntry(GsUIF::CItem& items, GsUIF::SItemFocusEntry& entry) override;
    void OnDecide(std::uint16_t id);
    void DecideSlot(std::int32_t position);
    /// Of a slot that is known.
    bool CanChoose(const CSaveDataInfo2& record) const;
    bool IsDimmed(std::uint16_t id) const;
    void SetHelpText(std::uint16_t id);
    void RefreshHelpText();  ///< Of what has the focus.
    std::u16string GetHelpText(std::uint16_t id);
    std::u16string GetPageRange(std::int32_t page) const;
    void ReturnToInput();
    void Leave(bool mayBeBlack);
    /// True at the end.
    bool Animate();

    // What becomes of slots.
    using Operation = void (CTWork_SaveDataWindow::*)();
    /// The operation follows when the player agrees, or at once when there is no question.
    void Ask(std::u16string_view text, std::uint32_t confirm, Operation operation, bool silent = true);
    void Tell(std::u16string_view text);
    std::u16string GetLabel() const { return GetLabel(m_page, m_position); }
    static std::u16string GetLabel(std::int32_t page, std::int32_t position);
    void AskSave();
    void SaveChosenSlot();
    HRESULT WriteSlot(std::uint32_t slot);
    bool TakeComment(const CSaveDataInfo2& record);
    void AskLoad();
    void LoadChosenSlot();
    void AskDelete();
    void Delete();
    void ReturnToMenu();
    void ReadAgain(CSaveDataInfo2& record);

    // Drawing.
    static constexpr std::uint32_t AnimationTime = 200;  ///< ms, to open and to close.
    std::uint32_t GetProgress() const;                   ///< Of the running animation, up to 255.
    std::uint16_t GetAlpha() const;
    POINT GetSlide(std::uint16_t id) const;
    POINT GetCorner(std::uint16_t id) const;
    RECT GetButtonCell(std::uint16_t id) const;
    void DrawFrame(std::int32_t frame, const RECT& rect);
    void DrawPanel(const RECT& rest);
    void DrawFrames();
    void DrawSprites();
    void DrawSlot(std::int32_t position);
    void AddSprite(POINT at, const RECT& cell, std::uint32_t alpha);

    SSaveDataWindowParam& m_param;
    const std::function<void()> m_onBlack;
    CTaskInfo* m_task = nullptr;

    State m_state = State::Opening;
    std::uint32_t m_time = 0;  ///< ms since it began to open or to close.
    SaveWindowMode m_mode = SaveWindowMode::Save;
    std::vector<SaveWindowMode> m_modes;  ///< The others that can be chosen.
    std::int32_t m_page = 0;
    std::int32_t m_position = 0;  ///< Of the chosen slot on the page.
    bool m_byMouse = false;

    TaskSlot m_dialog;
    std::int32_t m_answer = 0;
    Operation m_operation = nullptr;

    GsUIF::CItemOwner m_items;
    std::array<bool, ItemCount> m_isPressed{};
    std::uint16_t m_focused = FirstSlot;  ///< The one that had the focus last, or gets it first.

    std::array<CSaveDataInfo2, SaveArt::PageCount * SlotsOnPage> m_records;
    std::array<CSaveDataContent, SlotsOnPage> m_contents;

    CSTextureArray m_images;
    std::unique_ptr<CVTexture> m_texture;
    std::array<CPolyWindow, SaveArt::FrameCount> m_frames;
    CGsSprite m_sprite;
    CTextFieldCharTextureBuffer m_helpGlyphs;
    CTextField m_help;
    CCircularBlinkMotion m_blink;
};
