#include "direct3d/Copies.h"

#include <vector>

namespace direct3d {

namespace {

/// The samples of a multisampled source, averaged into its plain twin.
Place Resolve(GlContext& gl, const Place& source) {
    Image& plain = source.image.Resolved();
    CopyOnDevice(gl, source, {plain, 0, source.area}, false);
    return {plain, 0, source.area};
}

bool CanResolveDirectly(const Place& source, const Place& destination) {
    return HaveSameSize(source.area, destination.area) &&
           source.image.Format().storage == destination.image.Format().storage;
}

}  // namespace

bool HaveSameSize(const RECT& a, const RECT& b) {
    return a.Width() == b.Width() && a.Height() == b.Height();
}

void CopyOnDevice(GlContext& gl, const Place& source, const Place& destination, bool linear) {
    if (source.image.IsMultiSampled() && !CanResolveDirectly(source, destination)) {
        CopyOnDevice(gl, Resolve(gl, source), destination, linear);
        return;
    }
    source.image.Settle();
    destination.image.Settle();
    const auto describe = [&] {
        return Image::Copy{source.image.Version(), source.level, destination.level, source.area,
                           destination.area,       linear};
    };
    if (destination.image.Holds(describe())) {
        return;  // it is there already, as when a still screen's samples are averaged in each frame
    }
    gl.states.ReadFrom(gl.SourceFramebuffer());
    source.image.Attach(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, source.level);
    gl.states.DrawInto(gl.CopyFramebuffer());
    destination.image.Attach(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, destination.level);
    gl.states.Scissor(destination.area);

    const RECT& from = source.area;
    const RECT& to = destination.area;
    const bool stretches = !HaveSameSize(from, to);
    glBlitFramebuffer(from.left, from.top, from.right, from.bottom, to.left, to.top, to.right, to.bottom,
                      GL_COLOR_BUFFER_BIT, linear && stretches ? GL_LINEAR : GL_NEAREST);
    destination.image.MarkCopied(describe());
}

void ReadFromDevice(GlContext& gl, const Place& source, const PixelRows& rows) {
    if (source.image.IsMultiSampled()) {
        ReadFromDevice(gl, Resolve(gl, source), rows);
        return;
    }
    source.image.Settle();
    gl.states.ReadFrom(gl.SourceFramebuffer());
    source.image.Attach(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, source.level);
    glPixelStorei(GL_PACK_ROW_LENGTH, rows.pitch / static_cast<GLint>(rows.format.bytesPerPixel));
    glFinish();  // the software renderer's own threads may still draw, and reading alone does not wait for them
    glReadPixels(source.area.left, source.area.top, source.area.Width(), source.area.Height(),
                 rows.format.transferFormat, rows.format.transferType, rows.bits);
}

void WriteToDevice(const Place& destination, const PixelRows& rows) {
    const FormatInfo& format = destination.image.Format();
    if (rows.format.format == format.format) {
        destination.image.Write(destination.level, destination.area, rows);
        return;
    }
    const auto width = static_cast<std::uint32_t>(destination.area.Width());
    const auto height = static_cast<std::uint32_t>(destination.area.Height());
    std::vector<std::byte> converted(std::size_t{width} * height * format.bytesPerPixel);
    const PixelRows own{format, converted.data(), static_cast<std::int32_t>(width * format.bytesPerPixel)};
    ConvertRows(own, rows, width, height);
    destination.image.Write(destination.level, destination.area, own);
}

void CopyAnywhere(GlContext& gl, const Place& source, const Place& destination) {
    if (source.image.IsOnDevice() && destination.image.IsOnDevice()) {
        CopyOnDevice(gl, source, destination, false);
        return;
    }
    if (destination.image.IsOnDevice()) {
        WriteToDevice(destination, source.image.Memory(source.level, source.area));
        return;
    }
    const PixelRows rows = destination.image.Memory(destination.level, destination.area);
    if (source.image.IsOnDevice()) {
        ReadFromDevice(gl, source, rows);
    } else {
        ConvertRows(rows, source.image.Memory(source.level, source.area),
                    static_cast<std::uint32_t>(source.area.Width()), static_cast<std::uint32_t>(source.area.Height()));
    }
    destination.image.Dirty(destination.level).Add(destination.area);
}

void ClearBoundColor(D3DCOLOR color) {
    glClearBufferfv(GL_COLOR, 0, ToFloats(color).data());
}

void FillOnDevice(GlContext& gl, const Place& place, D3DCOLOR color) {
    place.image.Settle();
    gl.states.DrawInto(gl.CopyFramebuffer());
    place.image.Attach(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, place.level);
    gl.states.Scissor(place.area);
    gl.states.ColorMask(true, true, true, true);
    ClearBoundColor(color);
    place.image.MarkChanged();
}

}  // namespace direct3d
