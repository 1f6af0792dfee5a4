#include "windowcontrol/SkinDefinition.h"

#include <algorithm>
#include <limits>
#include <span>
#include <tuple>

#include "app/Log.h"
#include "dialogs/MessageBox.h"
#include "user/DefFileFormA.h"
#include "windowcontrol/PolyWindow.h"
#include "windowcontrol/SkinDatabase.h"

namespace {

using AdvWindow::CSkinData;
using AdvWindow::CSkinDatabase;
using AdvWindow::CWindowSkinInfo;

constexpr std::int32_t Largest = std::numeric_limits<std::int16_t>::max();

/// Tells the author what is wrong; what is refused ends the reading.
template <typename... Args>
HRESULT Refuse(std::u16string_view message, const Args&... args) {
    DebugMsgBox(Here(), MB_ICONSTOP, message, args...);
    return E_FILE_CORRUPT;
}

struct SName {
    std::u16string_view name;
    std::int32_t value;
};

constexpr std::u16string_view BadName = u"%s : \"%s\" は無効な指定です。";

/// What an argument may be: one of the names, a number, or either. Messages get the keyword and the argument.
struct SValueRule {
    std::span<const SName> names{};
    std::u16string_view unknownName = BadName;
    bool takesNumbers = false;
    std::int32_t least = std::numeric_limits<std::int32_t>::min();
    std::int32_t most = std::numeric_limits<std::int32_t>::max();
    std::u16string_view outOfRange{};
    std::int32_t offset = 0;  ///< Added to a number.
};

bool IsDigits(std::u16string_view text) {
    return !text.empty() && std::ranges::all_of(text, [](char16_t c) { return c >= u'0' && c <= u'9'; });
}

HRESULT ReadValue(const SValueRule& rule, std::u16string_view keyword, const SDefArg& argument, std::int32_t& value) {
    const auto name = std::ranges::find(rule.names, std::u16string_view(argument.text), &SName::name);
    if (name != rule.names.end()) {
        value = name->value;
        return S_OK;
    }
    if (!rule.takesNumbers || (argument.kind != DefArgKind::Number && !IsDigits(argument.text))) {
        return Refuse(rule.unknownName, keyword, argument.text);
    }
    const auto number = static_cast<std::int32_t>(DefParseNumber(argument.text));
    if (number < rule.least || number > rule.most) {
        return Refuse(rule.outOfRange, keyword, argument.text);
    }
    value = number + rule.offset;
    return S_OK;
}

// The names.

constexpr std::u16string_view Negative = u"%s : 不の値は指定できません。";

constexpr SName Faces[] = {{u"Default", 2}, {u"Gothic", 0}, {u"Mincho", 2}};
constexpr SName Weights[] = {{u"Default", 600}, {u"DontCare", 0},    {u"Thin", 100},   {u"ExtraLight", 200},
                             {u"Light", 300},   {u"Normal", 400},    {u"Medium", 500}, {u"SemiBold", 600},
                             {u"Bold", 700},    {u"ExtraBold", 800}, {u"Heavy", 900}};
constexpr SName Alignments[] = {{u"Start", 56}, {u"Center", 57}, {u"End", 58}, {u"Distribute", 59}};
constexpr SName Opacities[] = {{u"Base", SkinOpacity::Base}, {u"Frame", SkinOpacity::Frame}};
constexpr SName Blends[] = {{u"Normal", 0}, {u"Add", 1}, {u"Sub", 2}, {u"Multi", 3}};
constexpr SName Anchors[] = {{u"Begin", 0}, {u"Center", 1}, {u"End", 2}};
constexpr SName AcrossModes[] = {{u"Fixed", PolyPartMode::Natural},
                                 {u"Stretch", PolyPartMode::StretchAcross},
                                 {u"Wrap", PolyPartMode::RepeatAcross}};
constexpr SName DownModes[] = {
    {u"Fixed", PolyPartMode::Natural}, {u"Stretch", PolyPartMode::StretchDown}, {u"Wrap", PolyPartMode::RepeatDown}};
constexpr SName LineHeights[] = {{u"Default", SSkinTextStyle::OwnLineHeight}};
constexpr SName SkinFlags[] = {{u"NameExist", AdvWindow::CSkinInfo::NameExists},
                               {u"FaceExist", AdvWindow::CSkinInfo::FaceExists}};
constexpr SName WaitStates[] = {{u"Push", 0},        {u"Break", 1},         {u"PageEnd", 2},     {u"Auto", 3},
                                {u"Skip", 4},        {u"Fast", 5},          {u"Voice", 6},       {u"HiddenPush", 7},
                                {u"HiddenBreak", 8}, {u"HiddenPageEnd", 9}, {u"HiddenAuto", 10}, {u"HiddenSkip", 11},
                                {u"HiddenFast", 12}, {u"HiddenVoice", 13}};
constexpr std::int32_t FirstHiddenState = 7;
constexpr SName Placements[] = {{u"Screen", 0}, {u"Window", 1},      {u"TextEnd", 2},
                                {u"HLeft", 0},  {u"HCenter", 0x100}, {u"HRight", 0x200},
                                {u"VTop", 0},   {u"VCenter", 0x10},  {u"VBottom", 0x20}};

// The rules.

constexpr SValueRule Number{.takesNumbers = true};
constexpr SValueRule Size{.takesNumbers = true, .least = 0, .outOfRange = Negative};
constexpr SValueRule Face{Faces, u"%s : \"%s\" は無効なフォントFaceです。"};
constexpr SValueRule Weight{Weights, u"%s : \"%s\" は無効なフォントウェイトです。"};
constexpr SValueRule Alignment{Alignments, u"%s : \"%s\" は無効な文字揃え指定です。"};
constexpr SValueRule FontSize{.takesNumbers = true,
                              .least = 1,
                              .most = Largest,
                              .outOfRange = u"%s : 尺寸は 1 ～ 32767 の範囲で指定してください。"};
constexpr SValueRule LineHeight{.names = LineHeights,
                                .takesNumbers = true,
                                .least = 0,
                                .most = Largest,
                                .outOfRange = u"%s : 0 ～ 32767 の範囲内で指定してください。"};
constexpr SValueRule Opacity{.names = Opacities,
                             .unknownName = u"%s : \"%s\" は無効な不透明属性です。",
                             .takesNumbers = true,
                             .least = 0,
                             .most = 255,
                             .outOfRange = u"%s : \"%s\" は無効な不透明度です。",
                             .offset = SkinOpacity::FixedOpacity};
constexpr SValueRule Blend{Blends, u"%s : \"%s\" は無効な合成方法です。"};
constexpr SValueRule Edge{Anchors};
constexpr SValueRule Origin{Anchors, u"%s : \"%s\" は無効な原点指定です。"};
constexpr SValueRule PartPlace{.takesNumbers = true, .least = 0, .outOfRange = u"%s : 尺寸に不の値は指定できません。"};
constexpr SValueRule PartAcross{AcrossModes, u"%s : \"%s\" は無効なサイジング指定です。"};
constexpr SValueRule PartDown{DownModes, u"%s : \"%s\" は無効なサイジング指定です。"};
constexpr SValueRule CellCount{.takesNumbers = true,
                               .least = 1,
                               .most = Largest,
                               .outOfRange = u"%s : フレーム数は 1 ～ 32767 の範囲内で指定してください。"};
constexpr SValueRule CellTime{.takesNumbers = true,
                              .least = 1,
                              .most = Largest,
                              .outOfRange = u"%s : 表示時間は数は 1 ～ 32767 の範囲内で指定してください。"};
constexpr SValueRule SkinFlag{SkinFlags, u"%s : %s は無効なフラグです。"};
constexpr SValueRule WaitState{WaitStates, u"%s : %s は無効な名前です。"};
constexpr SValueRule Placement{Placements};

/// What is being read. The schema's blocks see to it that skin and window are there when something is stored in them.
struct SkinReader {
    CSkinDatabase& database;
    CSkinData* skin = nullptr;
    CWindowSkinInfo* window = nullptr;

    // What a skin or a window may have only once:
    bool hasImageSet = false, hasMessage = false, hasName = false, hasFace = false, hasText = false;
    std::array<bool, std::size(WaitStates)> hasIcon{};

    // Stored when their block ends:
    SSkinTextStyle text{};
    SSkinVariableLayer variable{};
    SSkinFixedLayer fixed{};
    SkinStatusOffsets* status = nullptr;  ///< Of the layer whose block is open.
    SWaitIconImage icon{};
    std::int32_t iconState = 0;

    HRESULT OnSkin(const SDefStatement& statement);
    HRESULT OnImageSet(const SDefStatement& statement);
    HRESULT OpenWindow(const SDefStatement& statement, bool& isGiven, CWindowSkinInfo& opened);
    HRESULT OnMessage(const SDefStatement& statement) { return OpenWindow(statement, hasMessage, skin->messageWindow); }
    HRESULT OnName(const SDefStatement& statement) {
        skin->nameLayout = {};
        return OpenWindow(statement, hasName, skin->nameWindow);
    }
    HRESULT OnFace(const SDefStatement& statement) {
        skin->faceLayout = {};
        return OpenWindow(statement, hasFace, skin->faceWindow);
    }
    HRESULT OnMinSize(const SDefStatement& statement);
    HRESULT OnMaxSize(const SDefStatement& statement);
    HRESULT OnDefaultSize(const SDefStatement& statement);

    HRESULT OnText(const SDefStatement& statement);
    HRESULT OnTextEnd(const SDefStatement& /*statement*/) {
        window->textStyle = text;
        return S_OK;
    }
    HRESULT OnVariable(const SDefStatement& /*statement*/) {
        variable = {};
        variable.maxSize = variable.minSize = SPolyWindowSkin::Automatic;
        status = &variable.statusOffsets;
        return S_OK;
    }
    HRESULT OnVariableEnd(const SDefStatement& /*statement*/) {
        window->layers.emplace_back(variable);
        return S_OK;
    }
    HRESULT OnFixed(const SDefStatement& /*statement*/) {
        fixed = {};
        status = &fixed.statusOffsets;
        return S_OK;
    }
    HRESULT OnFixedEnd(const SDefStatement& /*statement*/) {
        window->layers.emplace_back(fixed);
        return S_OK;
    }
    HRESULT OnWaitIcon(const SDefStatement& statement);
    HRESULT OnWaitIconEnd(const SDefStatement& /*statement*/) {
        return skin->SetWaitIconImage(iconState < FirstHiddenState, GetIconState(), icon);
    }
    WaitIconState GetIconState() const { return static_cast<WaitIconState>(iconState % FirstHiddenState); }
};

HRESULT SkinReader::OnSkin(const SDefStatement& statement) {
    if (database.FindSkin(statement[1].text)) {
        MayFail(Refuse(u"%s : 既に定義されています。", statement[0].text));
    }
    skin = database.AddSkin(statement[1].text);
    hasImageSet = hasMessage = hasName = hasFace = false;
    hasIcon.fill(false);
    return skin ? S_OK : E_FAIL;
}

HRESULT TakeOnce(const SDefStatement& statement, bool& isGiven) {
    if (isGiven) {
        return Refuse(u"%s : 既に定義されています。", statement[0].text);
    }
    isGiven = true;
    return S_OK;
}

HRESULT SkinReader::OnImageSet(const SDefStatement& statement) {
    TRY(TakeOnce(statement, hasImageSet));
    TRY(skin->SetImageSetName(statement[1].text));
    database.RegisterImageSet(statement[1].text);
    return S_OK;
}

HRESULT SkinReader::OpenWindow(const SDefStatement& statement, bool& isGiven, CWindowSkinInfo& opened) {
    TRY(TakeOnce(statement, isGiven));
    window = &opened;
    hasText = false;
    return S_OK;
}

SIZE ReadSize(const SDefStatement& statement) {
    return {static_cast<std::int32_t>(DefParseNumber(statement[1].text)),
            static_cast<std::int32_t>(DefParseNumber(statement[2].text))};
}
HRESULT SkinReader::OnMinSize(const SDefStatement& statement) {
    window->SetMinSize(ReadSize(statement));
    return S_OK;
}
HRESULT SkinReader::OnMaxSize(const SDefStatement& statement) {
    window->SetMaxSize(ReadSize(statement));
    return S_OK;
}
HRESULT SkinReader::OnDefaultSize(const SDefStatement& statement) {
    return window->SetDefaultSize(ReadSize(statement));
}

HRESULT SkinReader::OnText(const SDefStatement& statement) {
    constexpr std::int32_t DefaultFace = 2;
    constexpr std::int16_t DefaultWeight = 600;
    TRY(TakeOnce(statement, hasText));
    text = window->textStyle;
    text.face = DefaultFace;
    text.weight = text.rubyWeight = DefaultWeight;
    text.charWait = text.pageWaitBase = text.pageWaitPerChar = SSkinTextStyle::FromSettings;
    return S_OK;
}

/// A state given twice keeps what the second block leaves out, but for the Frame and Interval of its Animation.
HRESULT SkinReader::OnWaitIcon(const SDefStatement& statement) {
    TRY(ReadValue(WaitState, statement[0].text, statement[1], iconState));
    bool& isGiven = hasIcon.at(static_cast<std::size_t>(iconState));
    if (isGiven) {
        MayFail(Refuse(u"%s : %s は既に定義されています。", statement[0].text, statement[1].text));
    }
    isGiven = true;
    icon = skin->GetWaitIconImage(iconState < FirstHiddenState, GetIconState());
    icon.cellCount = 1;
    icon.interval = 100;
    return S_OK;
}

// The handlers of the rows below. Where(reader) gives the places that the arguments go to.

template <typename Target>
void Store(Target& target, std::int32_t value) {
    if constexpr (sizeof(Target) < sizeof(value)) {
        value = std::clamp<std::int32_t>(value, std::numeric_limits<Target>::min(), std::numeric_limits<Target>::max());
    }
    target = static_cast<Target>(value);
}

/// Each argument by its rule. Nothing is stored when one is refused.
template <auto Where, const SValueRule&... Rules>
HRESULT Values(const SDefStatement& statement, DefStatementKind /*kind*/, void* context) {
    const SValueRule* const rules[] = {&Rules...};
    std::array<std::int32_t, sizeof...(Rules)> values{};
    HRESULT hr = S_OK;
    for (std::size_t i = 0; i < values.size(); ++i) {
        const HRESULT one = ReadValue(*rules[i], statement[0].text, statement[i + 1], values[i]);
        hr = Failed(hr) ? hr : one;
    }
    if (Succeeded(hr)) {
        auto targets = Where(*static_cast<SkinReader*>(context));
        std::apply([&, i = std::size_t{0}](auto&... target) mutable { (Store(target, values[i++]), ...); }, targets);
    }
    return hr;
}

/// Any number of names whose bits come together.
template <auto Where, const SValueRule& Rule>
HRESULT Flags(const SDefStatement& statement, DefStatementKind /*kind*/, void* context) {
    std::int32_t flags = 0;
    for (const SDefArg& argument : std::span(statement).subspan(1)) {
        std::int32_t flag = 0;
        TRY(ReadValue(Rule, statement[0].text, argument, flag));
        flags |= flag;
    }
    Where(*static_cast<SkinReader*>(context)) = flags;
    return S_OK;
}

template <std::size_t Index>
HRESULT StatusOffset(const SDefStatement& statement, DefStatementKind kind, void* context) {
    constexpr auto Where = [](auto& r) { return std::tie((*r.status)[Index].x, (*r.status)[Index].y); };
    return Values<Where, Number, Number>(statement, kind, context);
}

template <std::size_t Index>
HRESULT Part(const SDefStatement& statement, DefStatementKind kind, void* context) {
    std::int32_t across = 0, down = 0;
    HRESULT hr = ReadValue(PartAcross, statement[0].text, statement[3], across);
    const HRESULT downHr = ReadValue(PartDown, statement[0].text, statement[4], down);
    hr = Failed(hr) ? hr : downHr;
    SPolyWindowPart& part = static_cast<SkinReader*>(context)->variable.parts[Index];
    part.mode = across | down;
    constexpr auto Where = [](auto& r) { return std::tie(r.variable.parts[Index].x, r.variable.parts[Index].y); };
    return Failed(hr) ? hr : Values<Where, PartPlace, PartPlace>(statement, kind, context);
}

constexpr auto Anchor = [](SSkinAnchor& anchor) { return std::tie(anchor.mode, anchor.offset); };
constexpr auto TwoAnchors = [](SSkinAnchor& x, SSkinAnchor& y) { return std::tie(x.mode, x.offset, y.mode, y.offset); };

constexpr SDefKeyword StatusRows[] = {{u"Ready", u"nn", StatusOffset<0>},
                                      {u"Select", u"nn", StatusOffset<1>},
                                      {u"Hold", u"nn", StatusOffset<2>},
                                      {u"Disable", u"nn", StatusOffset<3>},
                                      {u"CheckedReady", u"nn", StatusOffset<4>},
                                      {u"CheckedSelect", u"nn", StatusOffset<5>},
                                      {u"CheckedHold", u"nn", StatusOffset<6>},
                                      {u"CheckedDisable", u"nn", StatusOffset<7>},
                                      {DefEndBlock, u"", DefIgnore},
                                      {}};

constexpr SDefKeyword VariableEdgeRows[] = {
    {u"Left", u"in", Values<[](auto& r) { return Anchor(r.variable.left); }, Edge, Number>},
    {u"Top", u"in", Values<[](auto& r) { return Anchor(r.variable.top); }, Edge, Number>},
    {u"Right", u"in", Values<[](auto& r) { return Anchor(r.variable.right); }, Edge, Number>},
    {u"Bottom", u"in", Values<[](auto& r) { return Anchor(r.variable.bottom); }, Edge, Number>},
    {DefEndBlock, u"", DefIgnore},
    {}};

constexpr SDefKeyword FrameRows[] = {
    {u"Left", u"n", Values<[](auto& r) { return std::tie(r.variable.borders.left); }, Size>},
    {u"Right", u"n", Values<[](auto& r) { return std::tie(r.variable.borders.right); }, Size>},
    {u"Top", u"n", Values<[](auto& r) { return std::tie(r.variable.borders.top); }, Size>},
    {u"Bottom", u"n", Values<[](auto& r) { return std::tie(r.variable.borders.bottom); }, Size>},
    {u"HCenter", u"n", Values<[](auto& r) { return std::tie(r.variable.centre.cx); }, Size>},
    {u"VCenter", u"n", Values<[](auto& r) { return std::tie(r.variable.centre.cy); }, Size>},
    {DefEndBlock, u"", DefIgnore},
    {}};

constexpr SDefKeyword PartRows[] = {{u"TopLeft", u"nnii", Part<0>},
                                    {u"TopRight", u"nnii", Part<1>},
                                    {u"BottomLeft", u"nnii", Part<2>},
                                    {u"BottomRight", u"nnii", Part<3>},
                                    {u"Top", u"nnii", Part<4>},
                                    {u"Bottom", u"nnii", Part<5>},
                                    {u"Left", u"nnii", Part<6>},
                                    {u"Right", u"nnii", Part<7>},
                                    {u"Center", u"nnii", Part<8>},
                                    {DefEndBlock, u"", DefIgnore},
                                    {}};

constexpr SDefKeyword VariableRows[] = {
    {u"AreaMargin", u"", DefIgnore, VariableEdgeRows},
    {u"MaxSize", u"nn",
     Values<[](auto& r) { return std::tie(r.variable.maxSize.cx, r.variable.maxSize.cy); }, Number, Number>},
    {u"MinSize", u"nn",
     Values<[](auto& r) { return std::tie(r.variable.minSize.cx, r.variable.minSize.cy); }, Number, Number>},
    {u"Opacity", u"?", Values<[](auto& r) { return std::tie(r.variable.opacity); }, Opacity>},
    {u"Blend", u"i", Values<[](auto& r) { return std::tie(r.variable.blend); }, Blend>},
    {u"Image", u"n", Values<[](auto& r) { return std::tie(r.variable.image); }, Size>},
    {u"StatusOffset", u"", DefIgnore, StatusRows},
    {u"Frame", u"", DefIgnore, FrameRows},
    {u"Parts", u"", DefIgnore, PartRows},
    {DefEndBlock, u"", DefMember<&SkinReader::OnVariableEnd>},
    {}};

constexpr SDefKeyword FixedEdgeRows[] = {
    {u"Left", u"in", Values<[](auto& r) { return Anchor(r.fixed.left); }, Edge, Number>},
    {u"Top", u"in", Values<[](auto& r) { return Anchor(r.fixed.top); }, Edge, Number>},
    {DefEndBlock, u"", DefIgnore},
    {}};

/// Image, and its place and size there.
template <auto Of>
constexpr auto ImageArea = [](auto& r) {
    auto& owner = r.*Of;
    return std::tie(owner.image, owner.source.x, owner.source.y, owner.size.cx, owner.size.cy);
};

constexpr SDefKeyword FixedRows[] = {
    {u"AreaMargin", u"", DefIgnore, FixedEdgeRows},
    {u"Opacity", u"?", Values<[](auto& r) { return std::tie(r.fixed.opacity); }, Opacity>},
    {u"Blend", u"i", Values<[](auto& r) { return std::tie(r.fixed.blend); }, Blend>},
    {u"Image", u"nnnnn", Values<ImageArea<&SkinReader::fixed>, Size, Number, Number, Size, Size>},
    {u"StatusOffset", u"", DefIgnore, StatusRows},
    {DefEndBlock, u"", DefMember<&SkinReader::OnFixedEnd>},
    {}};

constexpr SDefKeyword TextRows[] = {
    {u"AreaMargin", u"nnnn",
     Values<[](auto& r) {
         return std::tie(r.text.margins.left, r.text.margins.top, r.text.margins.right, r.text.margins.bottom);
     },
            Number, Number, Number, Number>},
    {u"FontFace", u"i", Values<[](auto& r) { return std::tie(r.text.face); }, Face>},
    {u"TextFontSize", u"n", Values<[](auto& r) { return std::tie(r.text.size); }, FontSize>},
    {u"TextFontWeight", u"i", Values<[](auto& r) { return std::tie(r.text.weight); }, Weight>},
    {u"RubyFontSize", u"n", Values<[](auto& r) { return std::tie(r.text.rubySize); }, FontSize>},
    {u"RubyFontWeight", u"i", Values<[](auto& r) { return std::tie(r.text.rubyWeight); }, Weight>},
    {u"LineSpace", u"?", Values<[](auto& r) { return std::tie(r.text.lineSpace); }, Number>},
    {u"LineHeight", u"?", Values<[](auto& r) { return std::tie(r.text.lineHeight); }, LineHeight>},
    {u"CharSpace", u"n", Values<[](auto& r) { return std::tie(r.text.charSpace); }, Number>},
    {u"CharAline", u"i", Values<[](auto& r) { return std::tie(r.text.charAlign); }, Alignment>},
    {u"CharFeedTime", u"n", Values<[](auto& r) { return std::tie(r.text.charWait); }, Number>},
    {u"PageFeedTime", u"nn",
     Values<[](auto& r) { return std::tie(r.text.pageWaitBase, r.text.pageWaitPerChar); }, Number, Number>},
    {DefEndBlock, u"", DefMember<&SkinReader::OnTextEnd>},
    {}};

constexpr SDefKeyword MessageRows[] = {{u"MinSize", u"nn", DefMember<&SkinReader::OnMinSize>},
                                       {u"MaxSize", u"nn", DefMember<&SkinReader::OnMaxSize>},
                                       {u"DefaultSize", u"nn", DefMember<&SkinReader::OnDefaultSize>},
                                       {u"Text", u"", DefMember<&SkinReader::OnText>, TextRows},
                                       {u"Variable", u"", DefMember<&SkinReader::OnVariable>, VariableRows},
                                       {u"Fixed", u"", DefMember<&SkinReader::OnFixed>, FixedRows},
                                       {DefEndBlock, u"", DefIgnore},
                                       {}};

constexpr SDefKeyword NameSizeRows[] = {
    {u"LeftMargin", u"n", Values<[](auto& r) { return std::tie(r.skin->nameLayout.leftMargin); }, Number>},
    {u"RightMargin", u"n", Values<[](auto& r) { return std::tie(r.skin->nameLayout.rightMargin); }, Number>},
    {u"WidthMin", u"n", Values<[](auto& r) { return std::tie(r.skin->nameLayout.minWidth); }, Number>},
    {u"WidthMax", u"n", Values<[](auto& r) { return std::tie(r.skin->nameLayout.maxWidth); }, Number>},
    {u"Height", u"n", Values<[](auto& r) { return std::tie(r.skin->nameLayout.height); }, Number>},
    {DefEndBlock, u"", DefIgnore},
    {}};

constexpr SDefKeyword NameRows[] = {
    {u"Position", u"inin",
     Values<[](auto& r) { return TwoAnchors(r.skin->nameLayout.x, r.skin->nameLayout.y); }, Origin, Number, Origin,
            Number>},
    {u"Size", u"", DefIgnore, NameSizeRows},
    {u"Text", u"", DefMember<&SkinReader::OnText>, TextRows},
    {u"Variable", u"", DefMember<&SkinReader::OnVariable>, VariableRows},
    {u"Fixed", u"", DefMember<&SkinReader::OnFixed>, FixedRows},
    {DefEndBlock, u"", DefIgnore},
    {}};

constexpr SDefKeyword FaceRows[] = {
    {u"Position", u"inin",
     Values<[](auto& r) { return TwoAnchors(r.skin->faceLayout.x, r.skin->faceLayout.y); }, Origin, Number, Origin,
            Number>},
    {u"Face", u"inin",
     Values<[](auto& r) { return TwoAnchors(r.skin->faceLayout.imageX, r.skin->faceLayout.imageY); }, Origin, Number,
            Origin, Number>},
    {u"DefaultSize", u"nn", DefMember<&SkinReader::OnDefaultSize>},
    {u"Variable", u"", DefMember<&SkinReader::OnVariable>, VariableRows},
    {u"Fixed", u"", DefMember<&SkinReader::OnFixed>, FixedRows},
    {DefEndBlock, u"", DefIgnore},
    {}};

constexpr SDefKeyword IconEdgeRows[] = {
    {u"Left", u"in", Values<[](auto& r) { return Anchor(r.icon.left); }, Edge, Number>},
    {u"Top", u"in", Values<[](auto& r) { return Anchor(r.icon.top); }, Edge, Number>},
    {DefEndBlock, u"", DefIgnore},
    {}};

constexpr SDefKeyword AnimationRows[] = {
    {u"Frame", u"n", Values<[](auto& r) { return std::tie(r.icon.cellCount); }, CellCount>},
    {u"Interval", u"n", Values<[](auto& r) { return std::tie(r.icon.interval); }, CellTime>},
    {u"NextCell", u"nn", Values<[](auto& r) { return std::tie(r.icon.step.x, r.icon.step.y); }, Number, Number>},
    {DefEndBlock, u"", DefIgnore},
    {}};

constexpr auto IconPlacement = [](auto& r) -> auto& {
    return r.icon.placement;
};
constexpr SDefKeyword WaitIconRows[] = {
    {u"Option", u"*", Flags<IconPlacement, Placement>},
    {u"AreaMargin", u"", DefIgnore, IconEdgeRows},
    {u"Opacity", u"?", Values<[](auto& r) { return std::tie(r.icon.opacity); }, Opacity>},
    {u"Blend", u"i", Values<[](auto& r) { return std::tie(r.icon.blend); }, Blend>},
    {u"Image", u"nnnnn", Values<ImageArea<&SkinReader::icon>, Size, Number, Number, Size, Size>},
    {u"Animation", u"", DefIgnore, AnimationRows},
    {DefEndBlock, u"", DefMember<&SkinReader::OnWaitIconEnd>},
    {}};

constexpr auto SkinOptions = [](auto& r) -> auto& {
    return r.skin->optionFlags;
};
constexpr SDefKeyword SkinRows[] = {
    {u"Option", u"*", Flags<SkinOptions, SkinFlag>},
    {u"DefaultPosition", u"nn",
     Values<[](auto& r) { return std::tie(r.skin->defaultPosition.x, r.skin->defaultPosition.y); }, Number, Number>},
    {u"ImageSet", u"s", DefMember<&SkinReader::OnImageSet>},
    {u"MessageWindow", u"", DefMember<&SkinReader::OnMessage>, MessageRows},
    {u"NameWindow", u"", DefMember<&SkinReader::OnName>, NameRows},
    {u"FaceWindow", u"", DefMember<&SkinReader::OnFace>, FaceRows},
    {u"WaitIcon", u"i", DefMember<&SkinReader::OnWaitIcon>, WaitIconRows},
    {DefEndBlock, u"", DefIgnore},
    {}};

constexpr SDefKeyword RootRows[] = {{u"Skin", u"s", DefMember<&SkinReader::OnSkin>, SkinRows}, {}};

}  // namespace

HRESULT AdvWindow::ReadSkinDefinition(CSkinDatabase& database, const File& file, std::uint32_t size, bool binary) {
    SkinReader reader{.database = database};
    return DefFileFormRead(file, size, binary, RootRows, nullptr, &reader);
}
