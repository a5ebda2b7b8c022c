// Shader globals that the game's render pipeline sets, besides those for lighting, fog and depth. For authors of shaders.

global vec4 _Time;                           // (t / 20, t, 2t, 3t)
global vec4 _SinTime;                        // of t / 8, t / 4, t / 2, t
global vec4 _CosTime;
global vec4 _DeltaTime;                      // duration of the last frame, 1 / that; both smoothed
global vec4 _TimeParameters;                 // t, its sine and cosine

global vec4 _WorldSpaceCameraPos;
global mat4 _WorldToCamera;                  // z points forward here
global mat4 _CameraToWorld;
global vec4 _ProjectionParams;               // 1, near, far, 1 / far
global vec4 _OrthoParams;                    // half the width and height; w: 1 for an orthographic camera
global vec4 _ScreenParams;                   // size of the camera's image in pixels, 1 + 1 / those
global vec4 _ScaledScreenParams;             // the same for the resolution in which the scene is rendered

global sampler2D _CameraOpaqueTexture = black;       // the scene before transparent objects, for cameras that copy it
global vec4 _GlossyEnvironmentColor;                 // colour of environment reflections
global vec4 _SubtractiveShadowColor;

global vec4 _MainLightShadowParams;                  // strength, 1 for soft shadows
global vec4 _MainLightShadowmapSize;                 // 1 / width, 1 / height of a cascade, width, height
global mat4 _MainLightWorldToShadow[5];              // transformation to the whole shadow map, for each cascade
global vec4 _CascadeShadowSplitSpheres0;             // bounding sphere of a cascade: centre and radius
global vec4 _CascadeShadowSplitSpheres1;
global vec4 _CascadeShadowSplitSpheres2;
global vec4 _CascadeShadowSplitSpheres3;
global vec4 _CascadeShadowSplitSphereRadii;          // squared
global vec4 _ShadowFadeCenterAndDistance;            // centre from which shadows fade out, 5 / shadow distance
global vec4 _ShadowLightDir;                         // direction of the scene's light
global mat4 _WorldToCharacterLight;                  // transformation to the hero's shadow map
global vec4 _CharacterShadowMapSize;

global vec4 _AdditionalLightsCount;                  // maximum per object
global vec4 _AdditionalLightsOcclusionProbes[32];    // channel of the baked shadow mask for each light

global vec4 _MainPlayerPosition;
global vec4 _HeroSight;                              // opening before the hero: centre in pixels, 1 / half its width, 1 / distance at which it ends
global float _MoveAtten;                             // 1 while the hero moves, fading to 0 within half a second
global vec4 _PlayerEffect;                           // the hero's position, seconds since the level was loaded
global vec4 _PlayerTrail[5];                         // the last positions of the hero, the current one first
