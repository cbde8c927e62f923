/*
 * Holds the world's GLSL shaders as raw strings. Attributes and uniforms enter a vertex shader,
 * whose outputs reach the fragment shader under the same names, so a renamed or retyped output
 * needs the same change on both sides. Meshes and water share the attribute slots for position,
 * color and matrix rows; plain triangles number their uv and color differently. Air has to stand
 * before the fragment shaders that call SeenThroughAir, and a #version line before everything. The
 * sky and the post-processing read the `uv` that FullScreenVertex makes.
 */
#include "engine/render/gl/WorldShaders.h"

namespace engine::Shaders {

// Blends the rows of two bone matrices by `weight`. The normal goes through the cross products of
// the rows, and the sign keeps it pointing outwards if the matrix mirrors the mesh; its length
// isn't 1 until the fragment shader normalizes it. `values.x` packs palette and load: 2.75 gives
// `colors` 3, the color-blind palette, and a load of 0.75, so the warning is halfway between
// yellow and red and covers the whole piece. It has to stay below 4, or the index leaves the
// array; below 0 there is no rim.
const char MeshVertex[] = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 vertexUv;
layout(location = 3) in vec4 vertexColor;
layout(location = 4) in float weight;
// The matrices of the mesh's two bones, row by row; see DrawList::Instance.
layout(location = 5) in vec4 firstX;
layout(location = 6) in vec4 firstY;
layout(location = 7) in vec4 firstZ;
layout(location = 8) in vec4 secondX;
layout(location = 9) in vec4 secondY;
layout(location = 10) in vec4 secondZ;
layout(location = 11) in vec4 color;
layout(location = 12) in vec4 emission;
layout(location = 13) in vec4 values;  // stress, isGrounded and textureScale of the instance
layout(location = 15) in float vertexGlow;
uniform mat4 view;
uniform float landscapeEnd;
out float ownLight;
out vec3 worldNormal;
out vec2 uv;
out vec4 surface;
out vec3 worldPosition;
flat out vec4 glow;
out vec3 localPosition;      // in the mesh
flat out vec4 warning;  // the alpha is how much of the piece it covers, from 0 to 1
flat out vec4 rim;      // the alpha is 0 if there is none

// The colors of a bridge piece's rim at ease, and of its warnings at half of what it carries and at all of it.
// They differ in brightness as well as in hue.
const vec3 stressColors[6] = vec3[6](
    // For most players.
    vec3(0.30, 0.78, 0.46), vec3(1.00, 0.91, 0.03), vec3(0.92, 0.16, 0.10),
    // For color-blind players.
    vec3(0.16, 0.42, 0.80), vec3(1.00, 0.90, 0.00), vec3(0.74, 0.14, 0.00));

void main() {
    vec4 x = mix(firstX, secondX, weight);
    vec4 y = mix(firstY, secondY, weight);
    vec4 z = mix(firstZ, secondZ, weight);
    vec4 local = vec4(position, 1.0);
    vec3 world = vec3(dot(x, local), dot(y, local), dot(z, local));
    bool isGrounded = values.y > 0.5;
    if (isGrounded && world.y < 0.01) world.y += landscapeEnd;
    gl_Position = view * vec4(world, 1.0);

    // Transforms the normal so that it stays perpendicular to the surface, even if the mesh is scaled
    // differently along each axis.
    vec3 a = cross(y.xyz, z.xyz), b = cross(z.xyz, x.xyz), c = cross(x.xyz, y.xyz);
    worldNormal = vec3(dot(a, normal), dot(b, normal), dot(c, normal)) * sign(dot(x.xyz, a));
    uv = vertexUv * values.zw;
    surface = vertexColor * color;
    ownLight = vertexGlow;
    worldPosition = world;
    glow = emission;
    localPosition = position;
    warning = rim = vec4(0.0);
    if (values.x >= 0.0) {
        int colors = 3 * int(values.x * 0.5);
        float load = mod(values.x, 2.0);
        rim = vec4(stressColors[colors], 1.0);
        warning.rgb = mix(stressColors[colors + 1], stressColors[colors + 2], max(2.0 * load - 1.0, 0.0));
        warning.a = clamp((load - 0.2) / 0.3, 0.0, 1.0);
    }
}
)";

// Squaring `low` before the smoothstep keeps thin mist faint: a density of 0.5 becomes 0.25 and
// then about 0.16. Haze and mist are multiplied by the color's alpha, so that a transparent pixel
// gains no more of them than it covers. `hazeRange` has to ascend, because smoothstep is undefined
// otherwise.
const char Air[] = R"(
uniform vec3 haze;
uniform vec2 hazeRange;
uniform vec3 mist;
uniform vec2 mistDepth;  // density of the mist at a height of 0, and its change per unit of height

// Adds haze and mist to a color. Both the given and the returned color are already multiplied by their alpha.
vec4 SeenThroughAir(vec4 color, vec3 position, float inHaze, float inMist) {
    float far = smoothstep(hazeRange.x, hazeRange.y, position.z) * inHaze;
    float low = clamp(mistDepth.x + mistDepth.y * position.y, 0.0, 1.0) * inMist;
    vec3 hazy = mix(color.rgb, haze * color.a, far * 0.9);
    return vec4(mix(hazy, mist * color.a, smoothstep(0.0, 1.0, low * low)), color.a);
}
)";

// `glow.a` carries two facts: 5 means one sun, because mod 4 leaves 1, and mist, because it is
// above 3.5. Without suns `lit` is 0, which switches off both shading and haze. A warning covers
// places whose `inwards` is below `warning.a`; the factor 1 + pixel lets an alpha of 1 cover an
// `inwards` of 1 completely. With IS_FADING, the nearer cutting plane decides, and the result is
// scaled together with its alpha, so that it stays multiplied by it.
const char MeshFragment[] = R"(
uniform sampler2D picture;
uniform vec3 towardsSun;
uniform vec3 sun;
uniform vec3 towardsSecondSun;
uniform vec3 secondSun;
uniform vec3 sky;
uniform vec3 forward;  // the camera's viewing direction
in vec3 worldNormal;
in vec2 uv;
in vec4 surface;
in vec3 worldPosition;
in float ownLight;
in vec3 localPosition;
flat in vec4 glow;
flat in vec4 warning;
flat in vec4 rim;
out vec4 result;

#ifdef IS_FADING
uniform vec4 cuttingPlanes[2];  // the two planes of DrawList::CuttingPlanes; distances are in units of DrawList::FadingDistance
uniform float waterline;
uniform float presence;
#endif

void main() {
    vec4 texel = texture(picture, uv);
    vec4 color = vec4(texel.rgb * surface.rgb, texel.a) * surface.a;
    vec3 normal = normalize(worldNormal);
    // The factors are chosen so that a surface that faces the viewer shows its unchanged color.
    vec3 light = sky * (0.66 + 0.12 * normal.y) + sun * 0.74 * max(dot(normal, towardsSun), 0.0);
    // The alpha of `glow` is the number of suns that light the mesh, plus 4 if it fades into the mist.
    float suns = mod(glow.a, 4.0);
    float lit = min(suns, 1.0) * (1.0 - ownLight);
    light += secondSun * 0.74 * max(dot(normal, towardsSecondSun), 0.0) * step(1.5, suns);
    if (rim.a > 0.0) {
        // The rim is on the slant between the front and the upper left side. The facet's own normal is the
        // same all over it, so that the rim has no gaps, however thin it is.
        vec3 facet = normalize(cross(dFdx(worldPosition), dFdy(worldPosition)));
        facet *= -sign(dot(facet, forward));
        float edge = step(0.5, abs(facet.z)) * step(abs(facet.z), 0.8) * step(0.1, facet.y - 0.5 * facet.x);
        // A warning spreads over a piece from its ends, and over road, which lies between the two sides of the
        // bridge, from its upper edges: stripes across it would look like a barrier. It is never mixed with the
        // piece's own color, because yellow on asphalt would look like mud.
        float inwards = abs(localPosition.z) < 1.1 ? max(1.0 - abs(localPosition.z), 0.3 - 2.0 * localPosition.y)
                                              : abs(2.0 * fract(localPosition.x) - 1.0);
        float pixel = max(fwidth(inwards), 1e-5);
        float covered = clamp((warning.a * (1.0 + pixel) - inwards) / pixel, 0.0, 1.0);
        // The pale dashes on asphalt turn dark, so that road remains road. Pistons are paler still.
        float own = dot(color.rgb, vec3(0.3, 0.6, 0.1));
        vec3 graded = warning.rgb * (1.0 - 0.7 * (smoothstep(0.78, 0.8, own) - smoothstep(0.86, 0.88, own)));
        color.rgb = mix(mix(color.rgb, rim.rgb * color.a, 0.6 * edge), graded * color.a, covered);
        // A warning has a light of its own, so that it is as clear by night. Its dark rim makes it stand out
        // from any background.
        float front = abs(normal.z);
        float shade = mix(0.72 + 0.2 * normal.y, mix(0.55, 1.0, smoothstep(0.6, 0.95, front)), smoothstep(0.02, 0.12, front));
        light = mix(light, vec3(shade), covered);
    }
    color.rgb = color.rgb * mix(vec3(1.0), light, lit) + glow.rgb * color.a;
    result = SeenThroughAir(color, worldPosition, lit, step(3.5, glow.a));
#ifdef IS_FADING
    if (worldPosition.y < waterline) discard;
    vec4 position = vec4(worldPosition, 1.0);
    result *= presence * smoothstep(0.0, 1.0, min(dot(cuttingPlanes[0], position), dot(cuttingPlanes[1], position)));
#endif
}
)";

// A vertex with a sway phase above 0 moves with the waves; one at 0 keeps still and follows
// `landscapeEnd`. Red in the picture gives the ripple: 0 is a crest of 1, and 1 a trough of -1.
// Troughs get no foam, and `crest` reaches its limit at a ripple of 0.5. The texture is read with
// an explicit level, because a vertex shader has no derivatives to choose one.
const char WaterVertex[] = R"(
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 vertexUv;
layout(location = 3) in vec4 vertexColor;
layout(location = 5) in vec4 rowX;
layout(location = 6) in vec4 rowY;
layout(location = 7) in vec4 rowZ;
layout(location = 11) in vec4 color;
// The phases of the sway (0: doesn't move) and of the glint (0: a side wall); see Material::m_IsWater.
layout(location = 14) in vec2 motion;
uniform mat4 view;
uniform sampler2D picture;
uniform float time;
uniform float waveHeight;
uniform float landscapeEnd;
out vec3 world;
out vec4 surface;
out float below;  // depth under the water's surface
out float crest;
flat out float glint;

void main() {
    vec4 local = vec4(position, 1.0);
    world = vec3(dot(rowX, local), dot(rowY, local), dot(rowZ, local));
    bool isAfloat = motion.x > 0.0;
    if (!isAfloat) world.y += landscapeEnd;
    float ripple = isAfloat ? 1.0 - 2.0 * textureLod(picture, vertexUv, 0.0).r : 0.0;
    float swell = 0.035 * sin(time * 1.1 + world.x * 0.9 + world.z * 0.6) + 0.03 * sin(time * 1.7 + motion.x * 63.0);
    if (isAfloat) world.y += waveHeight * (swell + 0.4 * ripple);
    gl_Position = view * vec4(world, 1.0);
    surface = vertexColor * color;
    below = isAfloat ? 0.0 : 4.0 - position.y - landscapeEnd;
    crest = waveHeight * clamp(2.4 * ripple, 0.0, 1.2);
    glint = motion.y;
}
)";

const char WaterFragment[] = R"(
uniform float time;
uniform float waveHeight;
uniform vec3 towardsSun;
uniform vec3 sun;
uniform vec3 sky;
uniform vec3 forward;  // the camera's viewing direction
in vec3 world;
in vec4 surface;
in float below;
in float crest;
flat in float glint;
out vec4 result;

void main() {
    vec3 facet = normalize(cross(dFdx(world), dFdy(world)));
    if (facet.y < 0.0) facet = -facet;
    vec3 light = sky * 0.66 + sun * 0.42;
    vec3 foam = mix(surface.rgb, vec3(1.0), 0.75);
    vec3 color;
    float alpha = surface.a;
    // Seen straight from the front, as in the editor, the water is clear enough to show what stands in it.
    // From an angle it is almost opaque, because the lower ends of the banks' walls would be visible
    // otherwise. Sunken vehicles can still be recognized.
    float headOn = smoothstep(0.97, 1.0, forward.z);
    if (glint > 0.0) {
        // The surface. Its facets are lighter if they are tilted towards the sun, and each one sparkles now
        // and then.
        float lean = dot(facet, towardsSun) - towardsSun.y;
        float sparkle = pow(0.5 + 0.5 * sin(time * 0.6 + glint * 97.0), 24.0);
        color = mix(surface.rgb, foam, 0.2 + waveHeight * 0.1 * sparkle + 0.55 * crest) * (1.0 + 0.7 * lean);
        alpha *= mix(0.96, 0.88, headOn);
    } else if (world.z > 0.0) {
        // The side wall at the back. It is as dark as the walls of the banks, whose ends would stand out
        // against the bright sky otherwise.
        color = surface.rgb * 0.4;
        alpha *= 1.0 - headOn;
    } else {
        // The side wall at the front: a bright line at the surface, and below it darker and less transparent
        // with the depth.
        float deep = 1.0 - exp(-0.45 * below);
        color = mix(foam, surface.rgb * mix(1.08, 0.62, deep), smoothstep(0.05, 0.09, below));
        alpha *= mix(0.935, mix(0.7, 0.95, deep), headOn);
    }
    result = SeenThroughAir(vec4(color * light, 1.0) * alpha, world, 1.0, 1.0);
}
)";

// There is no matrix per instance, so positions must already be in the space that `view` expects.
// The color arrives with plain channels: white at an alpha of 0.5 leaves as 0.5 in all four.
const char TriangleVertex[] = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 vertexUv;
layout(location = 2) in vec4 color;
uniform mat4 view;
out vec2 uv;
out vec4 tint;
void main() {
    gl_Position = view * vec4(position, 1.0);
    uv = vertexUv;
    tint = vec4(color.rgb * color.a, color.a);
}
)";

// Multiplying two colors that contain their alpha gives another such color, so the picture's
// texels have to be stored that way too.
const char TriangleFragment[] = R"(
uniform sampler2D picture;
in vec2 uv;
in vec4 tint;
out vec4 result;
void main() {
    result = tint * texture(picture, uv);
}
)";

// Needs no vertex attributes, just a draw call of three vertices. Their `uv` are (0, 0), (2, 0)
// and (0, 2), and their clip positions (-1, -1), (3, -1) and (-1, 3), so that `uv` runs from 0 to
// 1 inside the viewport.
const char FullScreenVertex[] = R"(
out vec2 uv;
void main() {
    uv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
)";

const char SkyFragment[] = R"(
uniform vec3 top;
uniform vec3 horizon;
uniform vec3 sun;
in vec2 uv;
out vec4 result;
void main() {
    vec3 color = mix(horizon, top, smoothstep(0.15, 1.0, uv.y));
    float glow = exp(-4.0 * distance(uv, vec2(0.16, 0.92)));
    // With only 8 bits per channel, the slow change of color would show as stripes. The noise hides them.
    float grain = fract(sin(dot(gl_FragCoord.xy, vec2(12.9898, 78.233))) * 43758.5453) - 0.5;
    result = vec4(mix(color, sun, glow * 0.55) + grain / 255.0, 1.0);
}
)";

const char PostProcessingFragment[] = R"(
uniform sampler2D picture;
uniform vec3 tint;
uniform float saturation;
uniform float contrast;
uniform float vignette;
uniform float loss;
uniform vec3 paper;
uniform vec3 pencil;
in vec2 uv;
out vec4 result;
void main() {
    vec4 texel = texelFetch(picture, ivec2(gl_FragCoord.xy), 0);
    float gray = dot(texel.rgb, vec3(0.30, 0.59, 0.11));
    vec3 color = (mix(vec3(gray), texel.rgb, saturation) - 0.5 * texel.a) * contrast + 0.5 * texel.a;
    color *= tint * (1.0 - vignette * smoothstep(0.35, 0.8, distance(uv, vec2(0.5))));
    // Looks like a drawing with a soft pencil: dark places have the pencil's color, bright ones the paper's.
    vec3 drawing = mix(pencil * texel.a, paper * texel.a, gray);
    // Blue places keep some of their color, because water would look gray on the paper otherwise.
    float wash = 0.3 * smoothstep(0.3, 0.6, texel.b - texel.r);
    result = vec4(mix(color, drawing, loss * (1.0 - wash)), texel.a);
}
)";

}  // namespace engine::Shaders
