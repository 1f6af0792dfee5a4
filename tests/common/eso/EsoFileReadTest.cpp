#include "EsoFileRead.h"

#include <gtest/gtest.h>

#include <limits>
#include <stdexcept>

#include "AnimationWriter.h"
#include "app/ByteWriter.h"
#include "direct3d/Direct3DX.h"
#include "text/Text.h"

namespace {

constexpr char TwoLayers[] =
    "layer main 800 600 2\n"
    "object a\ntexture a first.png\n0.5..1 move a 1 2 3 to 4 5 6\nnested n part from 0 to 1\n"
    "layer part 64 32 1\n"
    "object b\ntexture b second.png\n";

SEsoFileData Read(std::span<const std::byte> bytes, std::u16string_view layer = u"main",
                  const SEsoNameChange& change = {}) {
    SEsoFileData data;
    EXPECT_EQ(EsoFileRead(bytes, layer, change, data), EsoFileCode::Ok);
    return data;
}

/// A file with names in code page 932 and one layer.
std::vector<std::byte> MakeNarrow(const ByteWriter& commands, std::uint32_t count) {
    ByteWriter file;
    file.Fill(33);
    file.WriteText({"ESO", 4});
    for (const std::uint32_t number : {0u, 0u, 1u, 0u, 5u}) {  // more layers than there are
        file.Write(number);
    }
    file.WriteText("\x8F\x6F\x97\xCD");
    file.Fill(64);
    file.Write(count);
    file.Fill(12);
    file.Write(2.0f);
    file.Write(std::int32_t{800});
    file.Write(std::int32_t{600});
    file.Fill(4);
    file.Write(static_cast<std::uint32_t>(commands.Size() + 4));
    file.WriteBytes(commands.Data());
    return file.Take();
}

void WriteShow(ByteWriter& commands, std::int32_t object, std::uint32_t kind = 57) {
    commands.Write(object);
    commands.Write(0.0f);
    commands.Write(kind);
    commands.Write(std::numeric_limits<float>::infinity());
    if (kind == 57) {
        commands.Fill(4);
        commands.Write(std::int32_t{1});
    }
}

}  // namespace

TEST(EsoFileRead, ReadsLayersAndResolvesWhatTheyName) {
    const SEsoFileData data = Read(MakeAnimation(TwoLayers));
    ASSERT_EQ(data.layers.size(), 2u);
    const SEsoLayer& main = data.PlayedLayer();
    EXPECT_EQ(main.length, 60);
    EXPECT_EQ(main.width, 800);
    ASSERT_EQ(main.commands.size(), 4u);
    EXPECT_EQ(std::get<std::u16string>(main.commands[1].data), u"first.png");
    EXPECT_EQ(main.commands[2].startFrame, 15);
    EXPECT_EQ(main.commands[2].endFrame, 30);
    EXPECT_EQ(std::get<SEsoKeys>(main.commands[2].data).end.y, 5);
    EXPECT_EQ(std::get<SEsoObjectSet>(main.commands[3].data).nestedLayer, 1);

    SEsoFileData none;
    EXPECT_EQ(EsoFileRead(MakeAnimation(TwoLayers), u"MAIN", {}, none), EsoFileCode::NoSuchLayer);
}

TEST(EsoFileRead, NarrowFilesNumberTheirObjectsFreely) {
    ByteWriter commands;
    WriteShow(commands, 7017);
    WriteShow(commands, 4, 0);  // an unknown kind has no payload
    WriteShow(commands, 4, 99);
    WriteShow(commands, 4);
    WriteShow(commands, 7017);
    const SEsoFileData data = Read(MakeNarrow(commands, 5), u"出力");
    const std::vector<SEsoCommand>& read = data.PlayedLayer().commands;
    ASSERT_EQ(read.size(), 3u);
    EXPECT_EQ(data.fault, u"Layer Index = 4 command = 0");
    EXPECT_EQ(read[0].object, 0);
    EXPECT_EQ(read[1].object, 1);
    EXPECT_EQ(read[2].object, 0);
    EXPECT_GT(read[0].endFrame, 1'000'000);
}

TEST(EsoFileRead, KeepsWhatLiesBeforeTheEndOfTheFile) {
    const std::vector<std::byte> whole = MakeAnimation(TwoLayers);
    std::size_t last = 0;
    for (std::size_t size = 0; size <= whole.size(); ++size) {
        SEsoFileData data;
        const EsoFileCode code = EsoFileRead(std::span(whole).first(size), u"main", {}, data);
        if (size < 57) {
            EXPECT_EQ(code, EsoFileCode::TooShort);
        } else if (size < 57 + 100) {
            EXPECT_EQ(code, EsoFileCode::NoSuchLayer);
        } else {
            ASSERT_EQ(code, EsoFileCode::Ok) << size;
            EXPECT_GE(data.PlayedLayer().commands.size(), last);
            last = data.PlayedLayer().commands.size();
        }
    }
    EXPECT_EQ(last, 4u);
}

TEST(EsoFileRead, ChangesWordsInNames) {
    const struct {
        std::u16string name, from, to, changed;
    } cases[] = {
        {u"TEXA1B1", u"A1 B1", u"X1 Y22", u"TEXX1Y22"},
        {u"aa", u"a", u"ab", u"abab"},
        {u"a\u3000b", u"", u"x", u"a\u3000b"},
        {u"a\u3000b", u"b", u"c", u"a c"},
        {u"a\u3000b", u"a b", u"c", u"a\u3000b"},
        {u"ab", u"a  b", u"b x c", u"cc"},
        {u"a", u"a", std::u16string(200, u'x'), std::u16string(129, u'x')},
    };
    for (const auto& test : cases) {
        EXPECT_EQ(EsoChangeName(test.name, {test.from, test.to}), test.changed) << ToUtf8(test.from);
    }
}

TEST(EsoFile, CurvesAreWalkedAtAnEvenPace) {
    SEsoPath path{{0, 0, 0}, {300, 0, 0}, {0, 0, 0}, {0, 0, 0}};  // slow at first
    EXPECT_EQ(path.At(0, 30).x, 0);
    EXPECT_NEAR(path.At(10, 30).x, 100, 10);
    EXPECT_NEAR(path.At(20, 30).x, 200, 10);
    EXPECT_EQ(path.At(30, 30).x, 300);
    EXPECT_EQ(path.At(0, 0).x, 0);
}

TEST(AnimationWriter, RefusesWhatAPlayerWouldPassOver) {
    for (const char* source : {
             "object a",
             "layer 腳步 8 8 1",
             "layer m 8 8 1\nshow a",
             "layer m 8 8 1\nobject a\n1.5 show a",
             "layer m 8 8 1\nobject a\nzoom a 3",
             "layer m 8 8 1\nobject a\nmarker a",
             "layer m 8 8 1\nobject a\nmove a 1 2",
             "layer m 8 8 1\ncamera c 20 0",
             "layer m 8 8 1\nnested n x from 0 to 1",
             "layer m 8 8 1\nnested n m from 0 to 1",
             "layer m 8 8 1\nnested n x from 0 to 1\nlayer x 8 8 1\nnested n m from 0 to 1",
             "layer m 8 8 1\nnested n x from 0 to 1\nlayer x 8 8 1\nquad q 8 8 1 1 1 1",
         }) {
        EXPECT_THROW(MakeAnimation(source), std::runtime_error) << source;
    }
}
