// Included in every shader: view matrices, object data and vertex attributes.

// The current view. During a full-screen draw these are identity matrices: shaders that need the camera's must get them as globals.
layout(std140, binding = 2) uniform ViewValues
{
    mat4 viewMatrix;
    mat4 projectionMatrix;
    mat4 viewProjection;
    vec4 eyePosition;
};

layout(std430, binding = 4) readonly buffer InstanceValues { vec4 instanceValues[]; };

// The shadow coordinates that the vertex shader passes to the fragment shader, see Lighting.
#define ShadowPlace mat2x4

// Returns the distance of a point from the camera along its view direction.
float viewDepth(vec3 world)
{
    return -(viewMatrix * vec4(world, 1.0)).z;
}

// Converts from sRGB to linear light, with an approximation that is much faster than the exact curve.
vec3 decode(vec3 shown)
{
    return shown * (shown * (shown * 0.305306011 + 0.682171111) + 0.012522878);
}

#ifdef VERTEX

layout(location = 0) in vec3 vertexPosition;
layout(location = 1) in vec3 vertexNormal;
layout(location = 2) in vec4 vertexTangent;
layout(location = 3) in vec4 vertexColor;
layout(location = 4) in vec2 vertexUv;
layout(location = 5) in vec2 vertexUv1;
layout(location = 6) in vec2 vertexUv2;

// Per-instance attributes, see ObjectRecord.
layout(location = 7) in uvec4 objectNumbers;     // lights, a byte each; index of the first instance value; light map + 1; whether it receives shadows
layout(location = 8) in mat3x4 objectMatrix;     // rows that transform a point to x, y and z in the world
layout(location = 11) in vec4 lightMapPlacement;

flat out uvec2 instance;

#define objectLamps objectNumbers.x
#define instanceStart objectNumbers.y

vec3 toWorld(vec3 point)
{
    return vec4(point, 1.0) * objectMatrix;
}

vec3 directionToWorld(vec3 direction)
{
    return vec4(direction, 0.0) * objectMatrix;
}

// Transforms a normal. Correct also for objects with non-uniform or mirrored scale.
vec3 normalToWorld(vec3 normal)
{
    vec3 x = objectMatrix[0].xyz;
    vec3 y = objectMatrix[1].xyz;
    vec3 z = objectMatrix[2].xyz;
    vec3 turned = vec3(dot(cross(y, z), normal), dot(cross(z, x), normal), dot(cross(x, y), normal));
    return normalize(dot(x, cross(y, z)) < 0.0 ? -turned : turned);
}

// Returns the vertex colour, which meshes store in sRGB, in linear light.
vec4 vertexLight()
{
    return vec4(decode(vertexColor.rgb), vertexColor.a);
}

vec4 toClip(vec3 world)
{
    return viewProjection * vec4(world, 1.0);
}

#define main shaderMain

#else

flat in uvec2 instance;

#define objectLamps instance.x
#define instanceStart instance.y

#endif
