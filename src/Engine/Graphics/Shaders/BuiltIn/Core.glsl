// What every shader can use: the view, the objects, and what a vertex carries.

// While a whole picture is sent through a material, these change nothing: whoever needs the camera's there has to be told them.
layout(std140, binding = 2) uniform ViewValues
{
    mat4 viewMatrix;
    mat4 projectionMatrix;
    mat4 viewProjection;
    vec4 eyePosition;
};

layout(std430, binding = 4) readonly buffer InstanceValues { vec4 instanceValues[]; };

// What vertices tell pixels of the shadows on them, see Lighting.
#define ShadowPlace mat2x4

// How far before the eye a point lies, along the view.
float viewDepth(vec3 world)
{
    return -(viewMatrix * vec4(world, 1.0)).z;
}

// From what displays show to amounts of light: close to the exact curve, at a fraction of its cost.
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

// The same for all vertices of an object.
layout(location = 7) in uvec4 objectNumbers;     // its lamps, a byte each; its first value; light map + 1; whether shadows fall on it
layout(location = 8) in mat3x4 objectMatrix;     // the rows that take a point to x, y and z of the world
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

// Right also for objects that are scaled unevenly or mirrored.
vec3 normalToWorld(vec3 normal)
{
    vec3 x = objectMatrix[0].xyz;
    vec3 y = objectMatrix[1].xyz;
    vec3 z = objectMatrix[2].xyz;
    vec3 turned = vec3(dot(cross(y, z), normal), dot(cross(z, x), normal), dot(cross(x, y), normal));
    return normalize(dot(x, cross(y, z)) < 0.0 ? -turned : turned);
}

// The colour of the vertex, which meshes keep encoded, in amounts of light.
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
