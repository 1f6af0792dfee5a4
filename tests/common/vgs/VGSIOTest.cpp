#include "VGSIO.h"

#include <gtest/gtest.h>

#include "SceneAssembler.h"
#include "SceneWriter.h"
#include "TestFiles.h"
#include "VGSFog.h"
#include "VGScene.h"

namespace {

/// A mesh of two triangles and everything around it.
std::vector<std::byte> MakeFile() {
    const std::u16string pictures[] = {u"a.png"};
    return AssembleScene(R"(
fog haze
material paint picture a.png
    texMove 1 0 1
mesh plane
    plane paint
object plane
    move 1 10 0 0
    wait 1
)",
                         pictures);
}

}  // namespace

TEST(VGSIO, ReadsAFogAsItIsStored) {
    // Size, kind, id, flags, the inverted name "Fog", start, end, colour, CRC.
    const std::vector<std::byte> file = FromHex(
        "20 00 00 00 46 4F 47 20 01 00 00 00 01 00 00 00 03 00 00 00 B9 FF 90 FF 98 FF"
        "00 00 80 3F 00 00 00 40 0A 14 1E FF CD B3");
    CVGSFog fog;
    const std::vector<SVGSChunk> chunks = ListVGSChunks(file);
    ASSERT_EQ(chunks.size(), 1u);
    ASSERT_EQ(fog.Load(chunks[0]), S_OK);
    EXPECT_EQ(fog.name, u"Fog");
    EXPECT_EQ(fog.start, 1);
    EXPECT_EQ(fog.end, 2);
    EXPECT_EQ(fog.color.b, 30);

    SceneWriter writer;
    writer.Add(fog);
    EXPECT_EQ(ToHex(writer.Take()), ToHex(file));
}

TEST(VGSIO, FindsChunksBehindUnknownAndOddOnes) {
    const std::vector<std::byte> file = FromHex("01 00 00 00 58 58 58 58 AA 00  02 00 00 00 59 59 59 59 BB CC  09 00");
    const std::vector<SVGSChunk> chunks = ListVGSChunks(file);
    ASSERT_EQ(chunks.size(), 2u);
    EXPECT_EQ(chunks[1].kind, MakeTag("YYYY"));
    EXPECT_EQ(chunks[1].data.size(), 2u);
    CVGScene scene;
    EXPECT_EQ(scene.Load(file), S_OK);
}

TEST(VGSIO, CutsLongTextsAndChecksTheirEnds) {
    CVGSFog fog;
    fog.name = std::u16string(200, u'x');
    SceneWriter writer;
    writer.Add(fog);
    std::vector<std::byte> file = writer.Take();
    CVGSFog read;
    ASSERT_EQ(read.Load(ListVGSChunks(file)[0]), S_OK);
    EXPECT_EQ(read.name, std::u16string(VGSTextCapacity, u'x'));
    EXPECT_EQ(read.end, fog.end);
    file[SVGSChunk::HeaderSize + 12 + 2 * 190] ^= std::byte{1};
    EXPECT_EQ(read.Load(ListVGSChunks(file)[0]), E_FAIL);
}

TEST(VGSIO, RefusesDamage) {
    const std::vector<std::byte> good = MakeFile();
    CVGScene scene;
    ASSERT_EQ(scene.Load(good), S_OK);
    for (std::size_t at = 0; at < good.size(); at += 7) {
        std::vector<std::byte> bad = good;
        bad[at] ^= std::byte{0x41};
        // A changed kind or padding byte only hides a record.
        if (scene.Load(bad) == S_OK) {
            scene.UpdateAnimation(5000);
        }
        bad.resize(at);
        if (scene.Load(bad) != S_OK) {
            EXPECT_EQ(scene.Load(bad), E_END_OF_FILE) << at;
            EXPECT_TRUE(scene.GetObjects().empty());
        }
    }
}

TEST(VGSIO, ChecksCountsAndIndexes) {
    CVGSMesh mesh;
    mesh.vertices.resize(4);
    mesh.subsets.resize(1);
    mesh.subsets[0].triangles = {{0, 1, 2}};
    SceneWriter writer;
    writer.Add(mesh);
    const std::vector<std::byte> good = writer.Take();
    constexpr std::size_t Vertices = SVGSChunk::HeaderSize + 12, Subsets = Vertices + 4 + 4 * sizeof(SVGSVertex);
    struct Case {
        const char* what;
        std::size_t at;
        std::uint32_t count;
    };
    for (const auto& [what, at, count] : {Case{"vertices", Vertices, 0x10000000},
                                          {"vertices whose size wraps round", Vertices, 0x5D1745D2},
                                          {"subsets", Subsets, 0x20000001},
                                          {"triangles", Subsets + 4, 0x2AAAAAAB}}) {
        std::vector<std::byte> bad = good;
        std::memcpy(&bad[at], &count, sizeof count);
        EXPECT_EQ(mesh.Load(ListVGSChunks(bad)[0]), E_FILE_CORRUPT) << what;
    }
    ASSERT_EQ(mesh.Load(ListVGSChunks(good)[0]), S_OK);
    mesh.subsets[0].triangles[0][2] = 4;
    writer.Add(mesh);
    EXPECT_EQ(mesh.Load(ListVGSChunks(writer.Take())[0]), E_FILE_CORRUPT);
}
