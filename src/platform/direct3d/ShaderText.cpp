#include "direct3d/ShaderText.h"

#include <string_view>

namespace direct3d {

namespace {

std::string Number(std::uint32_t number) {
    return std::to_string(number);
}

/// The same declarations leave the vertex shader and enter the fragment shader.
std::string Varyings(const ProgramKey& key, std::string_view direction) {
    const std::string flat = key.isFlat ? "flat " : "";
    std::string text;
    text += flat + std::string(direction) + " vec4 vDiffuse;\n";
    text += flat + std::string(direction) + " vec3 vSpecular;\n";
    text += std::string(direction) + " float vFog;\n";
    for (std::uint32_t stage = 0; stage < key.stageCount; ++stage) {
        text += std::string(direction) + " vec2 vCoordinates" + Number(stage) + ";\n";
    }
    return text;
}

// The numbers in these texts are those of Attribute and LightPart in ShaderText.h, and the counts in DeviceState.h:
// change them together.
constexpr std::string_view VertexInputs = R"(#version 330 core
layout(location = 0) in vec4 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec4 aDiffuse;
layout(location = 3) in vec4 aSpecular;
layout(location = 4) in vec2 aCoordinates0;
layout(location = 5) in vec2 aCoordinates1;
layout(location = 6) in vec2 aCoordinates2;
layout(location = 7) in vec2 aCoordinates3;
uniform vec4 uScreen;
uniform mat4 uPosition;
uniform mat4 uWorldView;
uniform mat3 uNormal;
uniform mat4 uCoordinates[4];
uniform vec4 uClipPlanes[6];
uniform vec3 uFog;
)";

constexpr std::string_view LightInputs = R"(
uniform int uLightCount;
uniform vec4 uLights[8 * 7];
uniform vec4 uAmbient;
uniform vec4 uMaterial[4];
uniform float uPower;

struct Lit { vec3 diffuse, ambient, specular; };

void AddLight(int first, vec3 position, vec3 normal, inout Lit lit) {
    vec4 source = uLights[first];
    vec3 way = source.xyz - position * source.w;
    float distance = length(way);
    vec3 toLight = way / max(distance, 1e-6);
    float strength = 1.0;
    if (source.w != 0.0) {
        vec4 attenuation = uLights[first + 4];
        if (distance > attenuation.w) {
            return;
        }
        strength = 1.0 / max(dot(attenuation.xyz, vec3(1.0, distance, distance * distance)), 1e-6);
        vec4 spot = uLights[first + 5];
        vec2 cone = uLights[first + 6].xy;
        if (cone.y > -1.0) {
            float inside = (dot(-toLight, spot.xyz) - cone.y) / max(cone.x - cone.y, 1e-6);
            strength *= pow(clamp(inside, 0.0, 1.0), max(spot.w, 1e-6));
        }
    }
    lit.ambient += strength * uLights[first + 3].rgb;
    float facing = dot(normal, toLight);
    if (facing <= 0.0) {
        return;
    }
    lit.diffuse += strength * facing * uLights[first + 1].rgb;
    float shine = dot(normal, normalize(toLight - normalize(position)));
    if (shine > 0.0) {
        lit.specular += strength * pow(shine, uPower) * uLights[first + 2].rgb;
    }
}
)";

std::string MaterialColor(std::uint8_t source, std::uint32_t index) {
    switch (source) {
        case D3DMCS_COLOR1:
            return "aDiffuse";
        case D3DMCS_COLOR2:
            return "aSpecular";
        default:
            return "uMaterial[" + Number(index) + "]";
    }
}

std::string LitColors(const ProgramKey& key) {
    std::string text = "    vec3 normal = uNormal * aNormal;\n";
    if (key.normalizes) {
        text += "    normal /= max(length(normal), 1e-6);\n";
    }
    text += "    Lit lit = Lit(vec3(0.0), uAmbient.rgb, vec3(0.0));\n";
    text += "    for (int light = 0; light < uLightCount; ++light) {\n";
    text += "        AddLight(light * " + Number(LightPartCount) + ", view.xyz, normal, lit);\n    }\n";
    const std::string diffuse = MaterialColor(key.diffuseSource, 0);
    text += "    vDiffuse.rgb = " + diffuse + ".rgb * lit.diffuse + " + MaterialColor(key.ambientSource, 1) +
            ".rgb * lit.ambient + " + MaterialColor(key.emissiveSource, 3) + ".rgb;\n";
    text += "    vDiffuse = clamp(vec4(vDiffuse.rgb, " + diffuse + ".a), 0.0, 1.0);\n";
    text += "    vSpecular = clamp(" + MaterialColor(key.specularSource, 2) + ".rgb * lit.specular, 0.0, 1.0);\n";
    return text;
}

/// uFog holds the start, the end and the density.
std::string_view FogAmount(std::uint8_t mode) {
    switch (mode) {
        case D3DFOG_EXP:
            return "exp(-uFog.z * view.z)";
        case D3DFOG_EXP2:
            return "exp(-uFog.z * view.z * uFog.z * view.z)";
        case D3DFOG_LINEAR:
            return "(uFog.y - view.z) / (uFog.y - uFog.x)";
        default:
            return "1.0";
    }
}

constexpr std::string_view ScreenPosition = R"(    float w = aPosition.w == 0.0 ? 1.0 : 1.0 / aPosition.w;
    gl_Position = vec4(aPosition.xy * uScreen.xy + uScreen.zw, aPosition.z * 2.0 - 1.0, 1.0) * w;
    vDiffuse = aDiffuse;
    vSpecular = aSpecular.rgb;
    vFog = 1.0;
)";

std::string TransformedPosition(const ProgramKey& key) {
    std::string text = "    gl_Position = uPosition * aPosition;\n    vec4 view = uWorldView * aPosition;\n";
    if (key.isLit) {
        text += LitColors(key);
    } else {
        text += "    vDiffuse = aDiffuse;\n    vSpecular = aSpecular.rgb;\n";
    }
    text += "    vFog = clamp(" + std::string(FogAmount(key.fogMode)) + ", 0.0, 1.0);\n";
    for (std::uint32_t plane = 0; plane < ClipPlaneCount; ++plane) {
        if ((key.clipPlanes >> plane & 1) != 0) {
            text += "    gl_ClipDistance[" + Number(plane) + "] = dot(uClipPlanes[" + Number(plane) + "], view);\n";
        }
    }
    return text;
}

constexpr std::string_view FragmentInputs = R"(
uniform sampler2D uTextures[4];
uniform vec4 uFactor;
uniform vec3 uFogColor;
uniform float uAlphaReference;
out vec4 oColor;
)";

std::string_view Argument(std::uint8_t argument) {
    switch (argument) {
        case D3DTA_CURRENT:
            return "current";
        case D3DTA_TEXTURE:
            return "texel";
        case D3DTA_TFACTOR:
            return "uFactor";
        default:
            return "vDiffuse";
    }
}

std::string Operation(std::uint8_t operation, const std::string& a, const std::string& b) {
    switch (operation) {
        case D3DTOP_SELECTARG1:
            return a;
        case D3DTOP_SELECTARG2:
            return b;
        case D3DTOP_MODULATE2X:
            return a + " * " + b + " * 2.0";
        case D3DTOP_MODULATE4X:
            return a + " * " + b + " * 4.0";
        case D3DTOP_ADD:
            return a + " + " + b;
        case D3DTOP_ADDSIGNED:
            return a + " + " + b + " - 0.5";
        case D3DTOP_SUBTRACT:
            return a + " - " + b;
        case D3DTOP_BLENDDIFFUSEALPHA:
            return "mix(" + b + ", " + a + ", vDiffuse.a)";
        case D3DTOP_BLENDTEXTUREALPHA:
            return "mix(" + b + ", " + a + ", texel.a)";
        case D3DTOP_BLENDFACTORALPHA:
            return "mix(" + b + ", " + a + ", uFactor.a)";
        default:
            return a + " * " + b;
    }
}

std::string Channels(std::uint8_t operation, std::uint8_t first, std::uint8_t second, const std::string& channels) {
    return Operation(operation, std::string(Argument(first)) + channels, std::string(Argument(second)) + channels);
}

std::string StageText(const StageKey& stage, std::uint32_t index) {
    std::string text = "    texel = texture(uTextures[" + Number(index) + "], vCoordinates" + Number(index) + ");\n";
    const std::string color = Channels(stage.colorOp, stage.colorArg1, stage.colorArg2, ".rgb");
    const std::string alpha =
        stage.alphaOp == D3DTOP_DISABLE ? "current.a" : Channels(stage.alphaOp, stage.alphaArg1, stage.alphaArg2, ".a");
    return text + "    current = clamp(vec4(" + color + ", " + alpha + "), 0.0, 1.0);\n";
}

std::string AlphaTest(std::uint8_t function) {
    static constexpr std::string_view Passes[] = {
        "", "false", "tested < ", "tested == ", "tested <= ", "tested > ", "tested != ", "tested >= "};
    const std::string passes = function == D3DCMP_NEVER ? "false" : std::string(Passes[function]) + "uAlphaReference";
    return "    float tested = floor(current.a * 255.0 + 0.5);\n    if (!(" + passes +
           ")) {\n        discard;\n    }\n";
}

}  // namespace

std::string VertexShaderText(const ProgramKey& key) {
    std::string text(VertexInputs);
    if (key.clipPlanes != 0) {
        text += "out float gl_ClipDistance[" + Number(ClipPlaneCount) + "];\n";
    }
    text += Varyings(key, "out");
    if (key.isLit) {
        text += LightInputs;
    }
    text += "\nvoid main() {\n";
    text += key.isScreen ? std::string(ScreenPosition) : TransformedPosition(key);
    for (std::uint32_t stage = 0; stage < key.stageCount; ++stage) {
        const std::string set = "aCoordinates" + Number(key.stages[stage].coordinates);
        text +=
            "    vCoordinates" + Number(stage) + " = " +
            (key.stages[stage].isTransformed ? "(uCoordinates[" + Number(stage) + "] * vec4(" + set + ", 1.0, 0.0)).xy"
                                             : set) +
            ";\n";
    }
    return text + "}\n";
}

std::string FragmentShaderText(const ProgramKey& key) {
    std::string text = "#version 330 core\n" + Varyings(key, "in") + std::string(FragmentInputs);
    text += "\nvoid main() {\n    vec4 current = vDiffuse;\n    vec4 texel = vec4(1.0);\n";
    for (std::uint32_t stage = 0; stage < key.stageCount; ++stage) {
        text += StageText(key.stages[stage], stage);
    }
    if (key.addsSpecular) {
        text += "    current.rgb = min(current.rgb + vSpecular, 1.0);\n";
    }
    if (key.alphaFunction != 0) {
        text += AlphaTest(key.alphaFunction);
    }
    if (key.fogMode != 0) {
        text += "    current.rgb = mix(uFogColor, current.rgb, vFog);\n";
    }
    return text + "    oColor = current;\n}\n";
}

}  // namespace direct3d
