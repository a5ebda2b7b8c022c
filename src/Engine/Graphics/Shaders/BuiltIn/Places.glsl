// Reconstructs the world position of a pixel from the depth texture.

global sampler2D _CameraDepthTexture = white;    // 0 at the camera, 1 for the sky
global mat4 _InverseViewProjection;
global vec4 _ZBufferParams;                      // z, w: factor and offset that convert depth to 1 / distance along the view

float depthAt(vec2 uv)
{
    return textureLod(_CameraDepthTexture, uv, 0.0).r;
}

// Converts depth to the distance from the camera along its view direction.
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
