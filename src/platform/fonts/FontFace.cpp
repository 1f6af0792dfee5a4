#include "fonts/FontFace.h"

#include <fontconfig/fontconfig.h>

#include <algorithm>
#include <map>
#include <tuple>
#include <vector>

#include "files/NativePath.h"
#include "text/Text.h"

namespace {

using PatternPointer = std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)>;

/// One of a file's fonts.
struct FontPlace {
    std::string file;
    int index = 0;
};

struct PrivateFont {
    FontPlace place;
    std::vector<std::string> names;
    bool isBold = false;
};

using SearchKey = std::tuple<std::u16string, std::uint32_t, bool, bool>;

std::shared_ptr<FT_LibraryRec_> StartFreeType() {
    FT_Library library = nullptr;
    FT_Init_FreeType(&library);
    return {library, FT_Done_FreeType};
}

struct FontLibrary {
    std::shared_ptr<FT_LibraryRec_> freeType = StartFreeType();
    std::map<SearchKey, FoundFace> found;
    std::vector<PrivateFont> privateFonts;
};

FontLibrary& Library() {
    static FontLibrary library;
    return library;
}

// With Chinese and Japanese characters, the best first.
constexpr const char* SerifFonts[] = {"Noto Serif CJK TC"};
constexpr const char* FixedSerifFonts[] = {"AR PL UMing TW", "Noto Serif CJK TC"};
constexpr const char* FixedFonts[] = {"Noto Sans Mono CJK TC", "WenQuanYi Micro Hei Mono"};
constexpr const char* PlainFonts[] = {"Noto Sans CJK TC", "WenQuanYi Micro Hei"};

const FcChar8* FcText(const char* text) {
    return reinterpret_cast<const FcChar8*>(text);
}

std::vector<std::string> FamilyNames(const FcPattern& pattern) {
    std::vector<std::string> names;
    FcChar8* name = nullptr;
    while (FcPatternGetString(&pattern, FC_FAMILY, static_cast<int>(names.size()), &name) == FcResultMatch) {
        names.emplace_back(reinterpret_cast<const char*>(name));
    }
    return names;
}

bool IsBold(const FcPattern& pattern) {
    int weight = FC_WEIGHT_REGULAR;
    FcPatternGetInteger(&pattern, FC_WEIGHT, 0, &weight);
    return weight >= FC_WEIGHT_DEMIBOLD;
}

PatternPointer MakePattern(const FontRequest& request) {
    PatternPointer pattern(FcPatternCreate(), FcPatternDestroy);
    const auto addFamily = [&](const char* name) { FcPatternAddString(pattern.get(), FC_FAMILY, FcText(name)); };
    if (!request.name.empty()) {
        addFamily(ToUtf8(request.name).c_str());
    }
    if (request.serif) {
        request.fixedPitch ? std::ranges::for_each(FixedSerifFonts, addFamily)
                           : std::ranges::for_each(SerifFonts, addFamily);
    }
    if (request.fixedPitch) {
        std::ranges::for_each(FixedFonts, addFamily);
    }
    std::ranges::for_each(PlainFonts, addFamily);
    FcPatternAddString(pattern.get(), FC_LANG, FcText("zh-tw"));
    if (request.weight != 0) {
        FcPatternAddInteger(pattern.get(), FC_WEIGHT, FcWeightFromOpenType(static_cast<int>(request.weight)));
    }
    FcPatternAddBool(pattern.get(), FC_SCALABLE, FcTrue);
    return pattern;
}

FoundFace OpenFace(const FontPlace& place, const std::string& name, bool isBold) {
    FT_Face face = nullptr;
    if (FT_New_Face(Library().freeType.get(), place.file.c_str(), place.index, &face) != 0) {
        return {};
    }
    return {std::make_shared<FontFace>(Library().freeType, face), FromUtf8(name), isBold};
}

FoundFace FindPrivate(const FontRequest& request) {
    const std::string name = ToUtf8(request.name);
    for (const PrivateFont& font : Library().privateFonts) {
        if (std::ranges::find(font.names, name) != font.names.end()) {
            return OpenFace(font.place, name, font.isBold);
        }
    }
    return {};
}

FoundFace FindInstalled(const FontRequest& request) {
    const PatternPointer pattern = MakePattern(request);
    FcConfigSubstitute(nullptr, pattern.get(), FcMatchPattern);
    FcDefaultSubstitute(pattern.get());
    FcResult result = FcResultNoMatch;
    const PatternPointer match(FcFontMatch(nullptr, pattern.get(), &result), FcPatternDestroy);
    FontPlace place;
    FcChar8* file = nullptr;
    if (match == nullptr || FcPatternGetString(match.get(), FC_FILE, 0, &file) != FcResultMatch) {
        return {};
    }
    place.file = reinterpret_cast<const char*>(file);
    FcPatternGetInteger(match.get(), FC_INDEX, 0, &place.index);
    const std::vector<std::string> names = FamilyNames(*match);
    const auto asked = std::ranges::find(names, ToUtf8(request.name));
    if (asked != names.end()) {
        return OpenFace(place, *asked, IsBold(*match));
    }
    FoundFace face = OpenFace(place, names.empty() ? "" : names.front(), IsBold(*match));
    face.isSubstitute = true;
    return face;
}

}  // namespace

FoundFace FindFontFace(const FontRequest& request) {
    const SearchKey key{request.name, request.weight, request.serif, request.fixedPitch};
    auto& found = Library().found;
    if (const auto known = found.find(key); known != found.end()) {
        return known->second;
    }
    FoundFace face = FindPrivate(request);
    if (face.face == nullptr) {
        face = FindInstalled(request);
    }
    if (face.face != nullptr) {
        found.emplace(key, face);
    }
    return face;
}

HRESULT AddFontFile(const Path& path) {
    const std::string file = NativePath(path);
    int count = 1;
    for (int index = 0; index < count; ++index) {
        const PatternPointer pattern(
            FcFreeTypeQuery(FcText(file.c_str()), static_cast<unsigned>(index), nullptr, &count), FcPatternDestroy);
        if (pattern == nullptr) {
            return E_INVALID_DATA;
        }
        Library().privateFonts.push_back({{file, index}, FamilyNames(*pattern), IsBold(*pattern)});
    }
    Library().found.clear();
    return S_OK;
}

void RemoveFontFile(const Path& path) {
    const std::string file = NativePath(path);
    std::erase_if(Library().privateFonts, [&](const PrivateFont& font) { return font.place.file == file; });
    Library().found.clear();
}
