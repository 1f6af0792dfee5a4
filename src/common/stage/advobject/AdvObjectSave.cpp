// Objects as saves hold them.
#include "advobject/AdvObject.h"
#include "app/Log.h"
#include "savecontrol/StateBlock.h"

namespace AdvObject {

namespace {

constexpr std::size_t NameLength = 32;
constexpr std::size_t ObjectSize = 4 + 95 + NameLength * sizeof(char16_t) + 4;  ///< Without the CRC, as all sizes here.
constexpr std::size_t ModuleSize = 5;
constexpr std::size_t CrcSize = 2;

/// The same list serves the writer and the reader.
template <typename Param, typename Function>
void ForEachField(Param& p, Function field) {
    field(p.id);
    field(p.flags);
    field(p.position);
    field(p.originPoint);
    field(p.offset);
    field(p.order);
    field(p.size);
    field(p.clip);
    field(p.imageId);
    field(p.imagePart);
    field(p.cell);
    field(p.place.page);
    field(p.place.x);
    field(p.place.y);
    field(p.zoom);
    field(p.rotation);
    field(p.opacity);
    field(p.blend);
    field(p.color);
}

void WriteModule(ByteWriter& out, const CModule& module) {
    std::size_t start = out.Size();
    out.WriteText(StateModuleTag);
    out.Write(module.GetType());
    out.WriteCrc(start);
    start = out.Size();
    out.WriteText(StateModuleBodyTag);
    out.Write(module.GetId());
    out.Write(module.applyOrder);
    out.Write(module.updateOrder);
    module.WriteState(out);
    out.WriteCrc(start);
}

/// Null, and the reader failed, for a damaged one. How long the body is, only the module knows.
std::unique_ptr<CModule> ReadModule(ByteReader& in, std::uint32_t& id) {
    const auto type = ReadStateBlock(in, StateModuleTag, ModuleSize).Read<ModuleType>();
    std::unique_ptr<CModule> module = in.Ok() ? CreateModule(type) : nullptr;
    if (!module) {
        in.Fail();
        return nullptr;
    }
    const std::size_t start = in.Position();
    const bool isBody = in.ReadText(StateModuleBodyTag.size()) == StateModuleBodyTag;
    id = in.Read<std::uint32_t>();
    module->applyOrder = in.Read<std::uint32_t>();
    module->updateOrder = in.Read<std::uint32_t>();
    module->ReadState(in);
    const std::size_t size = in.Position() + CrcSize - start;
    in.Seek(start);
    const std::span<const std::byte> body = in.ReadBytes(size);
    if (!isBody || Crc16Update(body.data(), body.size()) != 0) {
        in.Fail();
    }
    return in.Ok() ? std::move(module) : nullptr;
}

}  // namespace

/// Canvases aren't saved: only the code that paints on them can make them anew.
bool CObject::IsSaved() const {
    const bool isCanvas =
        m_param.imageId != NoImage && m_param.imageId / BankSize == static_cast<std::int32_t>(ImageBank::Canvas);
    return (m_param.flags & AdvObjectNotSaved) == 0 && !isCanvas;
}

void CObject::Write(ByteWriter& out) const {
    SObjectParam param = m_param;
    param.place = GetPlace();
    param.cell = NoCell;  // it means nothing in another run
    const std::size_t start = out.Size();
    out.WriteText(StateObjectTag);
    ForEachField(param, [&out](const auto& value) { out.Write(value); });
    out.WriteFixedText(m_name, NameLength);
    out.Write(static_cast<std::uint32_t>(m_modules.size()));
    out.WriteCrc(start);
    for (const auto& [id, module] : m_modules) {
        WriteModule(out, *module);
    }
}

HRESULT CObject::Read(ByteReader& in) {
    ByteReader block = ReadStateBlock(in, StateObjectTag, ObjectSize);
    SObjectParam param;
    ForEachField(param, [&block]<typename T>(T& value) { value = block.Read<T>(); });
    const std::u16string name = block.ReadFixedText(NameLength);
    const auto modules = block.Read<std::uint32_t>();
    if (!in.Ok() || param.size.cx < 0 || param.size.cy < 0) {
        return LogFail(E_BAD_CHUNK);
    }
    param.cell = NoCell;
    m_param = param;
    m_name = name;
    return ReadModules(in, modules);
}

HRESULT CObject::ReadModules(ByteReader& in, std::uint32_t count) {
    DeleteModules();
    for (; count > 0; --count) {
        std::uint32_t id = 0;
        std::unique_ptr<CModule> module = ReadModule(in, id);
        if (!module || !AddModule(id, std::move(module))) {
            return LogFail(E_FILE_CORRUPT);
        }
    }
    return S_OK;
}

}  // namespace AdvObject
