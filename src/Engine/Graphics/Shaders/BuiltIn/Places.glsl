// The place in the world behind a pixel, from the copy of the depth that a pipeline keeps for its shaders.

global sampler2D _CameraDepthTexture = white;    // from 0 before the eye to 1, where only the sky is
global mat4 _InverseViewProjection;
global vec4 _ZBufferParams;                      // z, w: what takes the depth to 1 / distance along the view

float depthAt(vec2 uv)
{
    return textureLod(_CameraDepthTexture, uv, 0.0).r;
}

// How far before the eye a depth lies, along the view.
float distanceOf(float depth)
{
    return 1.0 / (_ZBufferParams.z * depth + _ZBufferParams.w);
}

vec3 placeAt(vec2 uv, float depth)
{
    vec4 place = _InverseViewProjection * vec4(vec3(uv, depth) * 2.0 - 1.0, 1.0);
    return place.xyz / place.w;
}

vec3 placeAt(vec2 uv)
{
    return placeAt(uv, depthAt(uv));
}
